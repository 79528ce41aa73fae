#include "announcement_repository.h"

#include "account_api.h"
#include "api_replies.h"
#include "app_controller.h"
#include "app_state.h"

using namespace std::chrono_literals;

constexpr int mostPages = 100;

static QCoro::Task<QList<Announcement>> fetchAllAnnouncements(XboardApiClient &api,
                                                              std::shared_ptr<const SignedInSession> session,
                                                              Wanted stillWanted) {
  QList<Announcement> all;
  QSet<qint64> known;
  const TimeBudget budget;
  for (int number = 1; number <= mostPages; ++number) {
    const HttpRequest request =
        authorizedRequest(*session, "/api/v1/user/notice/fetch?current=" + QString::number(number));
    const HttpResponse answer = co_await whileWanted(
        stillWanted, api.send(request, {.retry = readOnly, .stillWanted = stillWanted, .budget = budget}));
    const Json reply =
        co_await whileWanted(stillWanted, readApiObject(answer, qtTrId("公告列表接口"), qtTrId("公告列表暂时不可用")));
    const AnnouncementPage page = parseAnnouncementPage(answer.url, reply);
    // One that moves to the next page meanwhile comes twice.
    for (const Announcement &announcement : page.announcements) {
      if (known.contains(announcement.id)) continue;
      known.insert(announcement.id);
      all << announcement;
    }
    if (page.announcements.isEmpty() || all.size() >= page.total) break;
  }
  co_return QList(all);
}

AnnouncementRepository::AnnouncementRepository(const AppState &state, AppController &app, XboardApiClient &api,
                                               Clock now)
    : m_state(state),
      m_api(api),
      m_announcements({.freshFor = [](const QList<Announcement> &list) { return list.isEmpty() ? 60s : 300s; },
                       .backOff = {30s, 60s, 120s, 300s},
                       .now = std::move(now)}) {
  connect(&app, &AppController::accountEnding, this, [this] { m_announcements.reset(); });
}

QCoro::Task<QList<Announcement>> AnnouncementRepository::query(Wanted stillWanted, bool force) {
  const auto load = [&api = m_api, session = m_state.sessionProvider.read()](Wanted wanted) {
    return fetchAllAnnouncements(api, session, wanted);
  };
  return m_announcements.run(load, std::move(stillWanted), force);
}

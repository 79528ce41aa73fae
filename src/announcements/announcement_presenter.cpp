#include "announcement_presenter.h"

#include <QDateTime>

#include "api_failure_text.h"
#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "dialogs.h"
#include "failure_type.h"
#include "foreground_action_queue.h"
#include "preferences.h"
#include "toast_host.h"

AnnouncementPresenter::AnnouncementPresenter(const Services &services, XboardApiClient &api, Clock clock)
    : m_services(services), m_clock(clock), m_repository(services.state, services.app, api, clock) {
  const AppState &state = services.state;
  state.ruleAccountKeyProvider.listen(this, [this](const auto &, const auto &) { startAnew(); });
  state.offlineModeProvider.listen(this, [this](bool, bool) { startAnew(); });
  state.isStartProvider.listen(this, [this](bool, bool started) {
    if (started) requestCheck();
  });
  // A session that is made anew ends what loads for the former one.
  connect(&services.app, &AppController::accountEnding, this, [this] { m_loads.begin(); });
  state.sessionGenerationProvider.listen(this, [this](int, int) { follow(); });
  connect(&services.foreground, &ForegroundActionQueue::changed, this, &AnnouncementPresenter::follow);
  connect(&services.dialogs, &Dialogs::isOpenChanged, this, &AnnouncementPresenter::follow);
  follow();
}

bool AnnouncementPresenter::canAsk() const {
  const auto session = m_services.state.sessionProvider.read();
  return session && !session->authData.isEmpty() && !m_services.state.offlineModeProvider.read();
}

void AnnouncementPresenter::startAnew() {
  m_loads.begin();
  if (m_open) m_open->withdraw();
  requestCheck();
}

void AnnouncementPresenter::requestCheck() {
  m_isDue = true;
  follow();
}

void AnnouncementPresenter::follow() {
  const bool maySurprise = m_services.foreground.isOpen() && !m_services.dialogs.isOpen();
  // Who has gone on to something else isn't called back.
  if (std::exchange(m_maySurprise, maySurprise) && !maySurprise) m_loads.begin();
  if (m_isDue && maySurprise && canAsk() && !m_open && !isLoading()) detach(check());
}

Wanted AnnouncementPresenter::beginLoad() { return m_load = m_loads.begin(); }

QCoro::Task<> AnnouncementPresenter::check() {
  if (isSilentToday()) {
    m_isDue = false;
    co_return;
  }
  const Wanted wanted = beginLoad();
  const auto loaded = co_await whileWanted(wanted, outcomeOf(m_repository.query(wanted)));
  m_load = {};
  m_isDue = false;
  if (loaded.failure) {
    appLog("load XBoard announcements failed: " + failureText(loaded.failure), LogLevel::warning);
    co_return;
  }
  QList<Announcement> unseen = *loaded.value;
  unseen.removeIf([this](const Announcement &one) { return !one.popsUp || m_seen.contains(keyOf(one)); });
  if (!unseen.isEmpty()) show(unseen);
}

void AnnouncementPresenter::open() {
  if (!m_opening && !m_open) detach(showAll());
}

QCoro::Task<> AnnouncementPresenter::showAll() {
  if (!canAsk()) {
    m_services.toasts.show(qtTrId("announcementUnavailableOffline"));
    co_return;
  }
  const Wanted wanted = beginLoad();
  const auto all = co_await m_opening.during(wanted, m_repository.query(wanted, true));
  m_load = {};
  if (all.failure)
    reportApiFailure(m_services.toasts, qtTrId("announcementCenter"), all.failure);
  else if (all.value->isEmpty())
    m_services.toasts.show(qtTrId("noAnnouncements"));
  else
    co_return show(*all.value);
  follow();
}

void AnnouncementPresenter::show(const QList<Announcement> &announcements) {
  for (const Announcement &one : announcements)
    if (one.popsUp) m_seen.insert(keyOf(one));
  const auto keepSilence = [&preferences = m_services.preferences, key = silenceKey(), this](bool silent) {
    return silent ? preferences.write(key, today()) : preferences.remove(key);
  };
  const QUrl base = m_services.state.sessionProvider.read()->endpoint.resolved(QUrl("/"));
  m_center = std::make_unique<AnnouncementCenter>(announcements, base, m_services, isSilentToday(), keepSilence);
  m_open = m_services.dialogs.open("Tarsil/Announcements/AnnouncementCenterDialog.qml",
                                   {{"center", QVariant::fromValue(m_center.get())}});
  connect(m_open, &QObject::destroyed, this, &AnnouncementPresenter::follow);
}

QString AnnouncementPresenter::account() const {
  return m_services.state.ruleAccountKeyProvider.read().value_or(QString());
}

QString AnnouncementPresenter::today() const {
  const auto now = std::chrono::system_clock::to_time_t(m_clock());
  return QDateTime::fromSecsSinceEpoch(now).toString("yyyy-MM-dd");
}

QString AnnouncementPresenter::silenceKey() const { return "xboard.notice.suppressed_date." + account(); }

bool AnnouncementPresenter::isSilentToday() const {
  return m_services.preferences.readOr(silenceKey(), QString()) == today();
}

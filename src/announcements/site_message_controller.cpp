#include "site_message_controller.h"

#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "dialogs.h"
#include "failure_type.h"
#include "foreground_action_queue.h"
#include "page_links.h"
#include "preferences.h"

using namespace std::chrono_literals;

// After a success, and after the first failure in a row, the second, …
constexpr std::chrono::minutes pauses[] = {5min, 5min, 10min, 20min, 30min};

SiteMessageController::SiteMessageController(const Services &services, XboardApiClient &api, Clock clock)
    : m_services(services), m_api(api), m_clock(std::move(clock)) {
  m_timer.setSingleShot(true);
  m_timer.callOnTimeout(this, [this] { detach(refresh()); });
  // Not the session: each refresh of the account makes a new one.
  services.state.ruleAccountKeyProvider.follow(this, [this](const auto &) { startAnew(); });
  services.state.offlineModeProvider.listen(this, [this](bool, bool) {
    if (m_detail) m_detail->withdraw();
    follow();
  });
  connect(&services.foreground, &ForegroundActionQueue::changed, this, &SiteMessageController::follow);
}

QVariantMap SiteMessageController::current() const {
  if (m_queue.isEmpty()) return {};
  const SiteMessage &message = m_queue[m_index];
  const QString text = message.marqueeText.simplified();
  return {{"id", QString::number(message.id)},
          {"text", text},
          {"time", qint64(marqueeTime(text).count())},
          {"place", QStringLiteral("%1/%2").arg(m_index + 1).arg(m_queue.size())}};
}

void SiteMessageController::next() {
  if (!m_queue.isEmpty()) m_index = (m_index + 1) % m_queue.size();
  emit changed();
}

bool SiteMessageController::mayAsk() const {
  return m_services.foreground.isOpen() && m_services.state.sessionProvider.read() &&
         !m_services.state.offlineModeProvider.read();
}

void SiteMessageController::startAnew() {
  m_refreshes.begin();
  m_nextRefresh = {};
  m_failures = 0;
  m_marking.clear();
  m_read.clear();
  if (m_detail) m_detail->withdraw();
  m_index = 0;
  const bool isSomebody = m_services.state.ruleAccountKeyProvider.read().has_value();
  take(isSomebody ? readSiteMessages(m_services.preferences.readOr(queueKey(), AnyJson()).value)
                  : QList<SiteMessage>());
  follow();
}

void SiteMessageController::follow() {
  if (!mayAsk()) {
    m_refreshes.begin();
    m_timer.stop();
  } else if (!m_refresh || !m_refresh()) {
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_nextRefresh - m_clock());
    m_timer.start(std::clamp<std::chrono::milliseconds>(left, 0ms, 30min));  // the clock may have been set
  }
}

QCoro::Task<> SiteMessageController::refresh() {
  const Wanted wanted = m_refresh = m_refreshes.begin();
  const auto session = m_services.state.sessionProvider.read();
  const auto unread = co_await whileWanted(wanted, outcomeOf(fetchUnreadSiteMessages(m_api, session, wanted)));
  m_refresh = {};
  m_failures = unread.failure ? std::min<int>(m_failures + 1, std::size(pauses) - 1) : 0;
  m_nextRefresh = m_clock() + pauses[m_failures];
  follow();
  if (unread.failure) {
    appLog("refresh marquee messages failed: " + failureText(unread.failure), LogLevel::debug);
    co_return;
  }
  m_read.removeIf([&](qint64 id) { return !std::ranges::count(*unread.value, id, &SiteMessage::id); });
  take(*unread.value);
  keep();
}

void SiteMessageController::take(const QList<SiteMessage> &unread) {
  QList<SiteMessage> queue = unread;
  queue.removeIf([this](const SiteMessage &message) { return m_read.contains(message.id); });
  // The line begins anew with each change, so it hears of true ones only.
  if (std::exchange(m_queue, queue) == queue) return;
  m_index = std::clamp<int>(m_index, 0, std::max<int>(0, queue.size() - 1));
  emit changed();
}

QString SiteMessageController::queueKey() const {
  return "xboard.marquee.queue." + m_services.state.ruleAccountKeyProvider.read().value_or(QString());
}

static QCoro::Task<> logFailure(QCoro::Task<> write) {
  const auto written = co_await outcomeOf(std::move(write));
  if (written.failure) appLog("persist marquee messages failed: " + failureText(written.failure), LogLevel::debug);
}

void SiteMessageController::keep() { detach(logFailure(m_services.preferences.write(queueKey(), m_queue))); }

void SiteMessageController::open() {
  if (m_queue.isEmpty()) return;
  const SiteMessage message = m_queue[m_index];
  detach(markRead(message.id));
  if (const auto page = pageLabelForLink(message.actionUrl))
    m_services.state.currentPageLabelProvider.set(*page);
  else
    detach(showDetail(message));
}

QCoro::Task<> SiteMessageController::showDetail(SiteMessage message) {
  m_detail = m_services.dialogs.open("Tarsil/Announcements/SiteMessageDialog.qml",
                                     {{"objectName", QStringLiteral("marquee-detail-%1").arg(message.id)},
                                      {"title", message.title.isEmpty() ? qtTrId("站内消息") : message.title},
                                      {"message", message.detailText}});
  const QVariant acknowledged = co_await whileWanted(m_exists, m_detail->answered());
  if (acknowledged.toBool()) co_await markRead(message.id);
}

QCoro::Task<> SiteMessageController::markRead(qint64 id) {
  const AppState &state = m_services.state;
  if (!std::ranges::count(m_queue, id, &SiteMessage::id) || m_marking.contains(id) || state.offlineModeProvider.read())
    co_return;
  m_marking.insert(id);
  const auto marked = co_await whileWanted(whileSameAccount(m_exists, state),
                                           outcomeOf(markSiteMessageRead(m_api, state.sessionProvider.read(), id)));
  m_marking.remove(id);
  // It stays, and can be opened again.
  if (marked.failure) co_return;
  m_read.insert(id);
  take(m_queue);
  keep();
}

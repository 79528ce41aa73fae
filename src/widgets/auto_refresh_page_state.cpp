#include "auto_refresh_page_state.h"

#include "app_state.h"
#include "failure_as.h"
#include "foreground_action_queue.h"
#include "rejection.h"

AutoRefreshPageState::AutoRefreshPageState(const Services &services, PageLabel page, Work work)
    : m_services(services), m_page(page), m_work(std::move(work)) {
  m_soon.setSingleShot(true);
  m_soon.callOnTimeout(this, [this] {
    if (m_isDue && canLoad()) detach(run());
  });
  const AppState &state = services.state;
  state.currentPageLabelProvider.listen(this, [this](PageLabel, PageLabel next) {
    if (next == m_page) m_isDue = true;
    follow();
  });
  state.offlineModeProvider.listen(this, [this](bool, bool) { startAnew(); });
  state.sessionProvider.listen(this, [this](const auto &, const auto &) { follow(); });
  state.ruleAccountKeyProvider.listen(this, [this](const auto &, const auto &) { startAnew(); });
  connect(&services.foreground, &ForegroundActionQueue::changed, this, &AutoRefreshPageState::followNetwork);
  followNetwork();
}

bool AutoRefreshPageState::canLoad() const {
  const AppState &state = m_services.state;
  return state.currentPageLabelProvider.read() == m_page && state.sessionProvider.read() &&
         !state.offlineModeProvider.read() && m_services.foreground.isLookedAt();
}

void AutoRefreshPageState::requestReload() {
  m_isRetrying = false;
  m_isDue = true;
  follow();
}

void AutoRefreshPageState::follow() {
  if (canLoad()) {
    if (m_isDue) m_soon.start();
    return;
  }
  m_isDue |= m_running > 0;
  m_whileLookedAt = m_visits.begin();
}

void AutoRefreshPageState::followNetwork() {
  const bool hasNetwork = m_services.foreground.isNetworkAvailable();
  m_isDue |= hasNetwork && !m_hadNetwork;
  m_hadNetwork = hasNetwork;
  follow();
}

void AutoRefreshPageState::startAnew() {
  m_whileLookedAt = m_visits.begin();
  m_isDue = true;
  m_work.reset();
  follow();
}

QCoro::Task<> AutoRefreshPageState::run() {
  m_isDue = false;
  m_retry.stop();
  ++m_running;
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(m_work.load(m_whileLookedAt)));
  --m_running;
  m_isRetrying = false;
  if (failureAs<SupersededRequest>(loaded.failure)) co_return;
  m_retry.note(loaded.failure != nullptr);
  // Whoever was signed out is told so each time.
  if (loaded.failure && m_hadNetwork && !isRejection(loaded.failure)) m_retry.start();
}

void AutoRefreshPageState::retry() {
  m_isRetrying = m_isDue = true;
  follow();
}

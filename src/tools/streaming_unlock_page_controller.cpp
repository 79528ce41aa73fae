/*
 * Runs the tests that the user starts in the dialog and keeps their results for the view. Opening
 * clears the state and begins a new visit; testAll and retest then start coroutines that mark
 * platforms in m_testing, and onResult moves each into m_results. Every such coroutine holds on to
 * the visit in which it began, so that a late answer can't alter what a later visit shows. The
 * view reads it all again after changed().
 */
#include "streaming_unlock_page_controller.h"

#include "app_log.h"
#include "app_state.h"
#include "dialogs.h"
#include "enum_text.h"
#include "services.h"
#include "time_limit.h"
#include "toast_host.h"

using namespace std::chrono_literals;

using enum StreamingUnlockStatus;

// In the order in which they stand and are asked.
static const OrderedMap<StreamingPlatform, QString> streamingServiceCatalogue{
    {StreamingPlatform::netflix, "Netflix"},
    {StreamingPlatform::disneyPlus, "Disney+"},
    {StreamingPlatform::youtubePremium, "YouTube Premium"},
    {StreamingPlatform::chatGpt, "ChatGPT"},
    {StreamingPlatform::gemini, "Gemini"},
    {StreamingPlatform::claude, "Claude"},
    {StreamingPlatform::tikTok, "TikTok"}};

// A reason can go with reachable as well as with failed, so both look at it. A timeout has a text
// of its own in either case, while the other reasons share one text under reachable.
static QString statusText(const StreamingProbeResult &result) {
  using enum StreamingUnlockFailureReason;
  const bool isLate = result.reason == timeout;
  switch (result.status) {
    case unlocked:
      return qtTrId("streamingUnlocked");
    case restricted:
      return qtTrId("streamingRestricted");
    case reachable:
      return isLate          ? qtTrId("streamingReachableProbeTimedOut")
             : result.reason ? qtTrId("streamingReachableProbeFailed")
                             : qtTrId("streamingReachable");
    case failed:
      return isLate                     ? qtTrId("streamingTimedOut")
             : result.reason == network ? qtTrId("streamingNetworkError")
             : result.reason == service ? qtTrId("streamingServiceError")
                                        : qtTrId("streamingFailed");
  }
  return {};
}

StreamingUnlockPageController::StreamingUnlockPageController(const Services &services, StreamingProbeRunner runner,
                                                             LookupExit lookupExit)
    : m_state(services.state),
      m_dialogs(services.dialogs),
      m_toasts(services.toasts),
      m_runner(std::move(runner)),
      m_lookupExit(std::move(lookupExit)) {}

void StreamingUnlockPageController::open() {
  // Goes together with the clearing below: a test from an earlier visit may still be running, and
  // its result must not land in the emptied list. For the same reason m_running can be reset here,
  // which lets testAll start again at once.
  m_visit = m_visits.begin();
  m_results.clear();
  m_testing.clear();
  m_exitRegion.clear();
  m_running = false;
  emit changed();
  detach(show());
}

QCoro::Task<> StreamingUnlockPageController::show() {
  const QVariantMap properties{{"streaming", QVariant::fromValue(this)}};
  co_await whileWanted(m_exists, m_dialogs.show("Tarsil/Tools/StreamingUnlockDialog.qml", properties));
  // Ends the visit once the dialog is done; tests still under way then reach the log but not the
  // state.
  m_visit = m_visits.begin();
}

QVariantList StreamingUnlockPageController::services() const {
  QVariantList services;
  // Each platform of the catalogue gets an entry, tested or not. During a retest the old result is
  // still in m_results, so an entry can have a status and be testing at the same time.
  for (const auto &[platform, name] : streamingServiceCatalogue) {
    const auto result = m_results.constFind(platform);
    services.append(QVariantMap{{"platform", nameOf(platform)},
                                {"name", name},
                                {"text", describe(platform)},
                                {"status", result == m_results.cend() ? QString() : nameOf(result->status)},
                                {"testing", m_testing.contains(platform)}});
  }
  return services;
}

QString StreamingUnlockPageController::describe(StreamingPlatform platform) const {
  // Asked before the results, since a platform that is tested again still has its old one.
  if (m_testing.contains(platform)) return qtTrId("testingStatus");
  if (!m_results.contains(platform)) return qtTrId("pendingTest");
  const StreamingProbeResult result = m_results[platform];
  // What the service itself told goes before the country of the exit. If it told nothing and the
  // exit is in "SG", the text ends with " · SG".
  const QString region = result.region.isEmpty() ? m_exitRegion : result.region;
  return region.isEmpty() ? statusText(result) : statusText(result) + " · " + region;
}

int StreamingUnlockPageController::available() const {
  return int(std::count_if(m_results.begin(), m_results.end(), [](const StreamingProbeResult &result) {
    return result.status == unlocked || result.status == reachable;
  }));
}

bool StreamingUnlockPageController::ensureConnected() {
  const bool isConnected = m_state.isStartProvider.read();
  if (!isConnected) m_toasts.show(qtTrId("streamingProxyRequired"));
  return isConnected;
}

void StreamingUnlockPageController::testAll() {
  // A second call during a run stops at m_running, before ensureConnected could show its toast.
  if (!m_running && ensureConnected()) detach(runAll());
}

QCoro::Task<> StreamingUnlockPageController::runAll() {
  // A copy, because m_visit may be replaced while this coroutine waits.
  const Wanted visit = m_visit;
  QList<StreamingPlatform> platforms;
  for (const auto &[platform, name] : streamingServiceCatalogue) platforms.append(platform);
  m_running = true;
  m_testing = {platforms.begin(), platforms.end()};
  emit changed();
  // Runs beside the probes, so a slow lookup delays none of them and may end after they do.
  detach(fetchExitRegion(visit));
  const auto tell = [=, this](const StreamingProbeResult &result) { onResult(result, visit); };
  // Bound to the life of the controller and not to the visit, so that the remaining results still
  // get to the log after the dialog has closed.
  co_await whileWanted(m_exists, m_runner.probeAll(platforms, tell));
  // Leaves by an exception if the visit is over. Without it, an old run would reset m_running and
  // m_testing of a newer one.
  throwIfUnwanted(visit);
  m_running = false;
  m_testing.clear();
  emit changed();
}

void StreamingUnlockPageController::retest(const QString &name) {
  // ensureConnected stands last because it shows a toast: asked first, it would show one for each
  // platform in the loop. An unknown name does nothing.
  for (const StreamingPlatform platform : valuesOf<StreamingPlatform>())
    if (nameOf(platform) == name && !m_testing.contains(platform) && ensureConnected()) detach(runOne(platform));
}

QCoro::Task<> StreamingUnlockPageController::runOne(StreamingPlatform platform) {
  const Wanted visit = m_visit;
  m_testing.insert(platform);
  emit changed();
  onResult(co_await whileWanted(m_exists, m_runner.probeService(platform)), visit);
}

// Who has closed the dialog finds the result in the log.
void StreamingUnlockPageController::onResult(const StreamingProbeResult &result, const Wanted &wanted) {
  const QString reason = result.reason ? nameOf(*result.reason) : "null";
  appLog(QStringLiteral("streaming %1: %2, reason=%3, region=%4")
             .arg(nameOf(result.platform), nameOf(result.status), reason,
                  result.region.isEmpty() ? "null" : result.region));
  if (!wanted()) return;
  m_results[result.platform] = result;
  m_testing.remove(result.platform);
  emit changed();
}

QCoro::Task<> StreamingUnlockPageController::fetchExitRegion(Wanted wanted) {
  // Bound to the visit, unlike the probes, as nothing but the view needs this answer. Taking more
  // than 12 seconds counts as a failure, and a failure leaves m_exitRegion as it was.
  const auto info = co_await whileWanted(wanted, outcomeOf(withTimeLimit(m_lookupExit(), 12s)));
  if (info.failure) co_return;
  m_exitRegion = info.value->value_or(IpInfo()).countryCode;
  emit changed();
}

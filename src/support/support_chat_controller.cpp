#include "support_chat_controller.h"

#include <QUrlQuery>

#include "app_log.h"
#include "support_scripts.h"

SupportChatController::SupportChatController(const QUrl &address, const QString &sessionToken, SupportProfile profile,
                                             std::chrono::milliseconds slowAfter)
    : m_address(address), m_sessionToken(sessionToken), m_profile(std::move(profile)) {
  m_slowTimer.setSingleShot(true);
  m_slowTimer.setInterval(slowAfter);
  m_slowTimer.callOnTimeout(this, [this] { markSlow(); });
  beginLoad();
}

SupportChatController::~SupportChatController() { forgetScripts(); }

QUrl SupportChatController::sessionAddress() const {
  QUrl address = m_address;
  QUrlQuery query(address);
  query.addQueryItem("token_id", m_sessionToken);
  address.setQuery(query);
  return address;
}

QString SupportChatController::beginning() const { return supportReadyChannelScript(); }

void SupportChatController::retry() {
  m_isRetrying = false;
  beginLoad();
  emit loadWanted();
}

void SupportChatController::retryQuietly() {
  m_isRetrying = true;
  beginLoad();
  emit loadWanted();
}

bool SupportChatController::staysInView(const QUrl &address) const {
  if (QStringList{"about", "data", "blob"}.contains(address.scheme())) return true;
  return address.scheme() == "https" && address.authority() == m_address.authority() &&
         address.path() == m_address.path();
}

bool SupportChatController::decideNavigation(const QUrl &address, bool isMainFrame) {
  if (!address.isValid()) return false;
  if (!isMainFrame || staysInView(address)) return true;
  if (QStringList{"https", "mailto", "tel", "sms"}.contains(address.scheme())) emit linkChosen(address);
  return false;
}

// Of a refused address the view tells that too.
void SupportChatController::onPageStarted(const QUrl &address) {
  if (staysInView(address)) beginLoad();
}

void SupportChatController::beginLoad() {
  forgetScripts();
  m_isSameLoad = m_loads.begin();
  m_progress = 0;
  m_loaded = m_slow = m_failed = false;
  m_sinceStart.start();
  m_slowTimer.start();
  diagEvent("support.load.started");
  emit changed();
}

void SupportChatController::markSlow() {
  m_slow = true;
  diagEvent("support.load.slow", {{"elapsed_ms", m_sinceStart.elapsed()}});
  emit changed();
}

void SupportChatController::markFailed() {
  if (m_failed) return;
  forgetScripts();
  m_isSameLoad = m_loads.begin();
  m_slowTimer.stop();
  m_failed = true;
  m_loaded = m_slow = m_isRetrying = false;
  diagEvent("support.load.failed", {{"elapsed_ms", m_sinceStart.elapsed()}});
  emit changed();
  emit loadEnded(true);
}

void SupportChatController::onProgress(int progress) {
  if (m_loaded) return;
  m_progress = progress;
  emit changed();
}

void SupportChatController::onPageFinished() {
  if (m_failed) return;
  onProgress(100);
  detach(bind());
}

// One that still runs never answers once its page is gone.
void SupportChatController::forgetScripts() {
  for (const SharedResult<bool> &script : std::exchange(m_scripts, {})) script.fail(SupersededRequest());
}

QCoro::Task<bool> SupportChatController::run(QString script) {
  const SharedResult<bool> done;
  m_scripts.insert(++m_latestScript, done);
  emit scriptWanted(m_latestScript, script);
  return done.join();
}

void SupportChatController::onScriptEnded(int number, const QVariant &result) {
  m_scripts.take(number).succeed(result == scriptSuccess);
}

QCoro::Task<> SupportChatController::bind() {
  const Wanted isSameLoad = m_isSameLoad;
  if (!co_await whileWanted(isSameLoad, run(buildSupportBootstrapScript(m_address, m_sessionToken)))) markFailed();
}

void SupportChatController::onConsoleMessage(const QString &text) {
  if (!text.startsWith(readyChannelName)) return;
  const QString message = text.mid(qstrlen(readyChannelName));
  if (message == "ready")
    detach(pushProfile());
  else if (message == "summary_sent" || message == "summary_failed")
    diagEvent("support." + QString(message).replace(u'_', u'.'));
}

QCoro::Task<> SupportChatController::pushProfile() {
  if (m_failed || m_loaded) co_return;
  const Wanted isSameLoad = m_isSameLoad;
  SupportProfile pushed;
  do {
    pushed = m_profile;
    const QString script = buildSupportProfileScript(m_address, m_sessionToken, pushed);
    if (!co_await whileWanted(isSameLoad, run(script))) co_return markFailed();
  } while (pushed != m_profile);
  if (m_loaded) co_return;
  m_slowTimer.stop();
  m_loaded = true;
  m_slow = m_isRetrying = false;
  m_progress = 100;
  diagEvent("support.load.ready", {{"elapsed_ms", m_sinceStart.elapsed()}, {"provider", "crisp"}});
  emit changed();
  emit loadEnded(false);
}

void SupportChatController::updateProfile(SupportProfile profile) {
  if (profile.ownerKey != m_profile.ownerKey || profile == m_profile) return;
  m_profile = std::move(profile);
  if (m_loaded) detach(syncProfile());
}

QCoro::Task<> SupportChatController::syncProfile() {
  const Wanted isSameLoad = m_isSameLoad;
  const QString script = buildSupportProfileScript(m_address, m_sessionToken, m_profile);
  if (!co_await whileWanted(isSameLoad, run(script))) diagEvent("support.profile.sync_failed");
}

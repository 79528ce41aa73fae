#include "support_chat_cache.h"

#include "app_log.h"
#include "app_state.h"
#include "crypto.h"
#include "foreground_action_queue.h"
#include "toast_host.h"
#include "web_links.h"

static QUrl embedAddressOf(const std::optional<Deployment::Support> &chat) {
  if (!chat) return {};
  const QUrl address(
      QString("https://%1/chat/embed/?website_id=%2&session_merge=false").arg(chat->host, chat->websiteId));
  return address.host().isEmpty() ? QUrl() : address;
}

static QString newSupportSessionToken() {
  return QString::fromLatin1(randomBytes(32).toBase64(QByteArray::Base64UrlEncoding));
}

SupportChatCache::SupportChatCache(const Services &services, const std::optional<Deployment::Support> &chat,
                                   Surroundings surroundings, std::chrono::milliseconds idleRelease,
                                   std::chrono::milliseconds retryPause)
    : m_services(services),
      m_address(embedAddressOf(chat)),
      m_surroundings(std::move(surroundings)),
      m_retry(retryPause, [this] { retry(); }) {
  m_idleTimer.setSingleShot(true);
  m_idleTimer.setInterval(idleRelease);
  m_idleTimer.callOnTimeout(this, [this] { release(); });
  const auto follow = [this](const auto &, const auto &) { followAccount(); };
  services.state.sessionProvider.listen(this, follow);
  services.state.accountSubscriptionProvider.listen(this, follow);
}

// The chat does without the latest figures.
static QCoro::Task<> runAnyway(QCoro::Task<bool> task) { co_await outcomeOf(std::move(task)); }

void SupportChatCache::openSupportChatSheet() {
  if (m_isOpen) return;
  m_idleTimer.stop();
  if (isAvailable()) obtain(currentSupportProfile(m_services.state));
  m_isOpen = true;
  emit changed();
  retry();
  const AppState &state = m_services.state;
  if (isAvailable() && state.sessionProvider.read() && !state.offlineModeProvider.read())
    detach(runAnyway(m_surroundings.refreshSubscription()));
}

// The token stays as long as it is the same user: by it the chat finds his conversation.
void SupportChatCache::obtain(const SupportProfile &profile) {
  const bool isOther = profile.ownerKey != m_ownerKey;
  if (m_page && !isOther) {
    diagEvent("support.page.reused");
    return m_page->updateProfile(profile);
  }
  if (isOther || m_sessionToken.isEmpty()) m_sessionToken = newSupportSessionToken();
  m_ownerKey = profile.ownerKey;
  m_page.reset(new SupportChatController(m_address, m_sessionToken, profile));
  connect(m_page.get(), &SupportChatController::loadEnded, this, [this](bool hasFailed) {
    m_retry.note(hasFailed);
    if (hasFailed) m_retry.start();
  });
  connect(m_page.get(), &SupportChatController::linkChosen, this,
          [this](const QUrl &address) { detach(openOutside(address)); });
  connect(m_page.get(), &SupportChatController::filesWanted, this,
          [this](bool several) { detach(chooseFiles(several)); });
  emit pageChanged();
}

// Only while somebody looks.
void SupportChatCache::retry() {
  if (!m_isOpen || !m_page || !m_page->failed()) return;
  if (m_services.foreground.isOpen())
    m_page->retryQuietly();
  else
    m_services.foreground.enqueue(this, [this] { retry(); });
}

void SupportChatCache::release() {
  if (!m_page) return;
  m_page.reset();
  emit pageChanged();
}

void SupportChatCache::onSheetClosed() {
  if (!std::exchange(m_isOpen, false)) return;
  m_idleTimer.start();
  emit changed();
}

// Nobody reads on in another user's conversation.
void SupportChatCache::followAccount() {
  if (!m_isOpen || !m_page) return;
  const SupportProfile profile = currentSupportProfile(m_services.state);
  if (profile.ownerKey == m_ownerKey) return m_page->updateProfile(profile);
  m_ownerKey.clear();
  m_sessionToken.clear();
  m_isOpen = false;
  release();
  emit changed();
}

QCoro::Task<> SupportChatCache::openOutside(QUrl address) {
  const QString text = address.toString(QUrl::FullyEncoded);
  co_await outcomeOf(address.scheme() == "https" ? m_services.links.open(text) : m_surroundings.openContact(text));
}

QCoro::Task<> SupportChatCache::chooseFiles(bool several) {
  const QPointer page = m_page.get();
  const QStringList files = co_await m_surroundings.chooseFiles(several);
  if (page) emit page->filesChosen(files);
}

void SupportChatCache::openSupportChatInBrowser() { detach(openInBrowser()); }

QCoro::Task<> SupportChatCache::openInBrowser() {
  const auto opened =
      co_await whileWanted(m_exists, outcomeOf(m_services.links.open(m_address.toString(QUrl::FullyEncoded))));
  if (opened.value != true && m_isOpen) m_services.toasts.showNow(qtTrId("supportOpenBrowserFailed"));
}

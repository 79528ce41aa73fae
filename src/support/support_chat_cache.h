#pragma once

#include "deployment.h"
#include "retry_timer.h"
#include "services.h"
#include "support_chat_controller.h"

// The chat with support, at most once on the screen. Its page outlasts the sheet a while, and the conversation as long
// as the program runs and the same user writes.
class SupportChatCache : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool available READ isAvailable CONSTANT)  // whether there is a chat at all
  Q_PROPERTY(bool open READ isOpen NOTIFY changed)
  Q_PROPERTY(SupportChatController *page READ page NOTIFY pageChanged)

 public:
  struct Surroundings {
    // So that support sees the latest figures.
    std::function<QCoro::Task<bool>()> refreshSubscription;
    // Other than a page in the browser: to write a mail, or to call.
    std::function<QCoro::Task<bool>(QString address)> openContact;
    // Of the user's, to show to support.
    std::function<QCoro::Task<QStringList>(bool several)> chooseFiles;
  };

  SupportChatCache(const Services &services, const std::optional<Deployment::Support> &chat, Surroundings surroundings,
                   std::chrono::milliseconds idleRelease = std::chrono::seconds(300),
                   std::chrono::milliseconds retryPause = std::chrono::seconds(5));

  bool isAvailable() const { return !m_address.isEmpty(); }
  bool isOpen() const { return m_isOpen; }
  SupportChatController *page() const { return m_page.get(); }

  Q_INVOKABLE void openSupportChatSheet();
  Q_INVOKABLE void onSheetClosed();
  // Without the token, so it begins a conversation of its own.
  Q_INVOKABLE void openSupportChatInBrowser();

 signals:
  void changed();
  void pageChanged();

 private:
  void obtain(const SupportProfile &profile);
  void release();
  void followAccount();
  void retry();
  QCoro::Task<> openOutside(QUrl address);
  QCoro::Task<> chooseFiles(bool several);
  QCoro::Task<> openInBrowser();

  const Services m_services;
  const QUrl m_address;
  const Surroundings m_surroundings;
  bool m_isOpen = false;
  // The view goes a little later, and needs it until then.
  std::unique_ptr<SupportChatController, QScopedPointerDeleteLater> m_page;
  QString m_ownerKey;
  QString m_sessionToken;
  QTimer m_idleTimer;
  RetryTimer m_retry;
  Existence m_exists;
};

#pragma once

#include <QElapsedTimer>
#include <QHash>
#include <QQmlEngine>
#include <QTimer>
#include <QUrl>

#include "shared_result.h"
#include "support_profile.h"
#include "waiting.h"

// The chat's page in a web view: how far it is, what it may do, and what it learns of the user. The view itself is made
// in QML; it does what the signals ask for, and tells what became of it.
class SupportChatController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by SupportChatCache")
  Q_PROPERTY(QUrl sessionAddress READ sessionAddress CONSTANT)
  Q_PROPERTY(QString beginning READ beginning CONSTANT)  // the script with which each new page begins
  Q_PROPERTY(int progress READ progress NOTIFY changed)  // 0 to 100
  Q_PROPERTY(bool loaded READ loaded NOTIFY changed)     // the user can write
  Q_PROPERTY(bool slow READ slow NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)

 public:
  // The address is that of the embedded page, without a token.
  SupportChatController(const QUrl &address, const QString &sessionToken, SupportProfile profile,
                        std::chrono::milliseconds slowAfter = std::chrono::seconds(12));
  ~SupportChatController() override;

  QUrl sessionAddress() const;
  QString beginning() const;
  int progress() const { return m_progress; }
  bool loaded() const { return m_loaded; }
  bool slow() const { return m_slow; }
  bool failed() const { return m_failed || m_isRetrying; }

  // Also while the page loads. That of another user is ignored.
  void updateProfile(SupportProfile profile);

  Q_INVOKABLE void retry();
  // The same without the user: he sees that it failed until it works.
  void retryQuietly();

  // Whether the view may go there. What leads elsewhere opens outside.
  Q_INVOKABLE bool decideNavigation(const QUrl &address, bool isMainFrame);

  // Told by the view.
  Q_INVOKABLE void onPageStarted(const QUrl &address);
  Q_INVOKABLE void onProgress(int progress);
  Q_INVOKABLE void onPageFinished();
  Q_INVOKABLE void markFailed();
  Q_INVOKABLE void onConsoleMessage(const QString &text);
  Q_INVOKABLE void onScriptEnded(int number, const QVariant &result);

 signals:
  void changed();
  void loadWanted();  // of sessionAddress
  void loadEnded(bool hasFailed);
  void scriptWanted(int number, const QString &script);
  void linkChosen(const QUrl &address);
  void filesWanted(bool several);              // by the page
  void filesChosen(const QStringList &files);  // none if the user thinks better of it

 private:
  bool staysInView(const QUrl &address) const;
  void beginLoad();
  void markSlow();
  void forgetScripts();
  QCoro::Task<bool> run(QString script);
  QCoro::Task<> bind();
  QCoro::Task<> pushProfile();
  QCoro::Task<> syncProfile();

  const QUrl m_address;
  const QString m_sessionToken;
  SupportProfile m_profile;
  QTimer m_slowTimer;
  QElapsedTimer m_sinceStart;
  int m_progress = 0;
  bool m_loaded = false;
  bool m_slow = false;
  bool m_failed = false;
  bool m_isRetrying = false;
  int m_latestScript = 0;
  QHash<int, SharedResult<bool>> m_scripts;
  StillWanted m_loads;
  Wanted m_isSameLoad = m_loads.begin();
};

#pragma once

#include <QQmlEngine>

#include "app_update_service.h"
#include "busy_mark.h"
#include "services.h"
#include "shared_task.h"

class AppUpdateDownloadController;

// Whether there is a newer version, and what the user wants to do about it.
class AppUpdateController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(AppUpdateCheckStatus status READ status NOTIFY changed)
  Q_PROPERTY(bool manual READ isManual NOTIFY changed)  // the user waits for the running check
  Q_PROPERTY(QString currentVersion READ currentVersion CONSTANT)
  Q_PROPERTY(QString newVersion READ newVersion NOTIFY changed)  // empty if none is known

 public:
  enum class AppUpdateCheckStatus { idle, checking, available, upToDate, unavailable, failed };
  Q_ENUM(AppUpdateCheckStatus)

  AppUpdateController(const Services &services, AppUpdateService &service, AppUpdateDownloadController &download,
                      const QString &runningVersion, Clock now = &std::chrono::system_clock::now);

  AppUpdateCheckStatus status() const;
  bool isManual() const { return m_manualCheck; }
  QString currentVersion() const;
  QString newVersion() const;

  // One that nobody asked for waits until the program is used, and is content with what is known of late.
  QCoro::Task<> check(bool force = false);

  // Ends with the user's decision about a newer version, if there is one. Only who asked for it is told of the other
  // outcomes, and asked again about a version that he wanted to skip.
  QCoro::Task<> checkAppUpdate(bool manual);

  Q_INVOKABLE void checkByUser() { detach(checkAppUpdate(true)); }
  Q_INVOKABLE void checkSilently() { detach(check()); }
  // From the release notes.
  Q_INVOKABLE void openLink(const QUrl &address);

 signals:
  void changed();

 private:
  using Status = AppUpdateCheckStatus;

  void take(const Outcome<AppUpdateCheckResult> &outcome);
  QCoro::Task<> checkAndPrompt();
  QCoro::Task<> prompt();
  bool isIgnored() const;

  const Services m_services;
  AppUpdateService &m_service;
  AppUpdateDownloadController &m_download;
  const QString m_runningVersion;

  SharedTask<AppUpdateCheckResult> m_checks;
  BusyMark m_manualCheck{[this] { emit changed(); }};
  BusyMark m_silentCheck{[this] { emit changed(); }};
  Status m_status = Status::idle;
  std::optional<UpdatePackageInfo> m_package;  // stays after a check that failed

  SharedTask<> m_action;
  bool m_isWantedByUser = false;
  bool m_isPromptOpen = false;
  Existence m_exists;
};

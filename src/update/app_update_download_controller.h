#pragma once

#include <QQmlEngine>

#include "app_update_download_service.h"

class Dialogs;
class ViewRequest;

// The download of a new version, which goes on whether somebody watches it or not.
class AppUpdateDownloadController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(AppUpdateDownloadStatus status READ status NOTIFY changed)
  Q_PROPERTY(bool active READ isActive NOTIFY changed)           // something runs that takes its time
  Q_PROPERTY(QString statusText READ statusText NOTIFY changed)  // the id of what is told of it
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString version READ version NOTIFY changed)
  Q_PROPERTY(QString received READ received NOTIFY changed)
  Q_PROPERTY(QString total READ total NOTIFY changed)       // empty while it isn't known
  Q_PROPERTY(double fraction READ fraction NOTIFY changed)  // from 0 to 1; below 0 while it isn't known
  Q_PROPERTY(bool installable READ isInstallable NOTIFY changed)
  Q_PROPERTY(bool repeatable READ isRepeatable NOTIFY changed)

 public:
  enum class AppUpdateDownloadStatus { idle, downloading, verifying, ready, cancelled, failed, installing };
  Q_ENUM(AppUpdateDownloadStatus)

  AppUpdateDownloadController(AppUpdateDownloadService &service, Dialogs &dialogs)
      : m_service(service), m_dialogs(dialogs) {}

  AppUpdateDownloadStatus status() const { return m_status; }
  bool isActive() const;
  QString statusText() const;
  QString title() const { return m_package.title; }
  QString version() const;
  QString received() const;
  QString total() const;
  double fraction() const;
  bool isInstallable() const { return m_status == AppUpdateDownloadStatus::ready && !m_installerOpened; }
  bool isRepeatable() const;

  void start(const UpdatePackageInfo &package);
  Q_INVOKABLE void cancel() { m_work.begin(); }
  Q_INVOKABLE void install();
  // After a failure: what failed.
  Q_INVOKABLE void retry();
  Q_INVOKABLE void openDialog();

 signals:
  void changed();

 private:
  using Status = AppUpdateDownloadStatus;

  QCoro::Task<> runDownload();
  QCoro::Task<> runInstall();
  void show(Status status);
  void showFailure(const std::exception_ptr &failure);

  AppUpdateDownloadService &m_service;
  Dialogs &m_dialogs;
  UpdatePackageInfo m_package;
  Status m_status = Status::idle;
  AppUpdateDownloadFailure m_failure = AppUpdateDownloadFailure::downloadFailed;
  qint64 m_received = 0;
  std::optional<qint64> m_total;
  bool m_installerOpened = false;
  QPointer<ViewRequest> m_dialog;
  StillWanted m_work;
  Existence m_exists;
};

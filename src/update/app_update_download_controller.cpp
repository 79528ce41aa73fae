#include "app_update_download_controller.h"

#include "app_version.h"
#include "dialogs.h"
#include "failure_as.h"
#include "traffic_value.h"

using Kind = AppUpdateDownloadFailure;

bool AppUpdateDownloadController::isActive() const {
  return m_status == Status::downloading || m_status == Status::verifying || m_status == Status::installing;
}

QString AppUpdateDownloadController::statusText() const {
  switch (m_status) {
    case Status::idle:
      return "appUpdateDownload";
    case Status::downloading:
      return "appUpdateDownloading";
    case Status::verifying:
      return "appUpdateVerifying";
    case Status::ready:
      return m_installerOpened ? "appUpdateInstallerOpened" : "appUpdateDownloadReady";
    case Status::cancelled:
      return "appUpdateDownloadCancelled";
    case Status::installing:
      return "appUpdateInstalling";
    case Status::failed:
      break;
  }
  switch (m_failure) {
    case Kind::diskFull:
      return "appUpdateDiskFull";
    case Kind::missingChecksum:
      return "appUpdateChecksumMissing";
    case Kind::checksumMismatch:
      return "appUpdateChecksumMismatch";
    case Kind::launchFailed:
      return "appUpdateInstallerOpenFailed";
    case Kind::unsupportedPackage:
      return "appUpdateUnsupportedPackage";
    case Kind::downloadFailed:
      break;
  }
  return "appUpdateDownloadFailed";
}

QString AppUpdateDownloadController::version() const { return shownVersion(m_package.version); }

QString AppUpdateDownloadController::received() const {
  return m_received || m_status == Status::downloading ? TrafficValue::fromBytes(double(m_received)).text() : QString();
}

QString AppUpdateDownloadController::total() const {
  return m_total ? TrafficValue::fromBytes(double(*m_total)).text() : QString();
}

double AppUpdateDownloadController::fraction() const {
  return m_status == Status::downloading && m_total ? double(m_received) / double(*m_total) : -1;
}

bool AppUpdateDownloadController::isRepeatable() const {
  return m_status == Status::failed || m_status == Status::cancelled || m_status == Status::idle;
}

void AppUpdateDownloadController::start(const UpdatePackageInfo &package) {
  if (isActive()) return;
  const bool isThere = m_status == Status::ready && m_package.isSamePackage(package);
  m_package = package;
  m_installerOpened = false;  // who closed the installer gets it back
  if (isThere) return show(Status::ready);
  m_received = 0;
  m_total.reset();
  detach(runDownload());
}

QCoro::Task<> AppUpdateDownloadController::runDownload() {
  const Wanted wanted = m_work.begin();
  show(Status::downloading);
  const AppUpdateDownloadService::Progress progress{.onProgress =
                                                        [this, exists = Wanted(m_exists)](qint64 received, auto total) {
                                                          if (!exists()) return;
                                                          m_received = received;
                                                          m_total = total;
                                                          emit changed();
                                                        },
                                                    .onVerifying =
                                                        [this, exists = Wanted(m_exists)] {
                                                          if (exists()) show(Status::verifying);
                                                        }};
  const auto file = co_await whileWanted(m_exists, outcomeOf(m_service.download(m_package, progress, wanted)));
  if (file.failure) co_return showFailure(file.failure);
  show(Status::ready);
}

void AppUpdateDownloadController::install() {
  const bool isVerified = m_status == Status::failed && m_failure == Kind::launchFailed;
  if (isInstallable() || isVerified) detach(runInstall());
}

QCoro::Task<> AppUpdateDownloadController::runInstall() {
  const Wanted wanted = m_work.begin();
  show(Status::verifying);
  const auto onLaunching = [this, exists = Wanted(m_exists)] {
    if (exists()) show(Status::installing);
  };
  const auto opened = co_await whileWanted(m_exists, outcomeOf(m_service.install(m_package, onLaunching, wanted)));
  if (opened.failure) co_return showFailure(opened.failure);
  m_installerOpened = true;
  show(Status::ready);
}

void AppUpdateDownloadController::retry() {
  if (m_status == Status::failed && m_failure == Kind::launchFailed)
    install();
  else
    start(m_package);
}

void AppUpdateDownloadController::openDialog() {
  if (m_dialog) m_dialog->withdraw();  // it may just be closing
  m_dialog = m_dialogs.open("Tarsil/Update/AppUpdateDownloadDialog.qml", {{"download", QVariant::fromValue(this)}});
  m_dialog->outlastSession();
}

void AppUpdateDownloadController::show(Status status) {
  m_status = status;
  emit changed();
}

void AppUpdateDownloadController::showFailure(const std::exception_ptr &failure) {
  if (failureAs<SupersededRequest>(failure)) {
    m_received = 0;
    return show(Status::cancelled);
  }
  const auto *known = failureAs<AppUpdateDownloadException>(failure);
  m_failure = known ? known->kind : Kind::downloadFailed;
  show(Status::failed);
}

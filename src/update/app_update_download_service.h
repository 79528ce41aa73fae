#pragma once

#include <QDir>

#include "update_manifest.h"
#include "waiting.h"

class HttpClient;

enum class AppUpdateDownloadFailure {
  downloadFailed,
  diskFull,
  unsupportedPackage,
  missingChecksum,
  checksumMismatch,
  launchFailed
};

struct AppUpdateDownloadException : std::runtime_error {
  explicit AppUpdateDownloadException(AppUpdateDownloadFailure kind);
  const AppUpdateDownloadFailure kind;
};

// Fetches the installer of a new version, and opens it once it was proved to be the one that the operator published. It
// does one thing at a time. What is cancelled ends with a SupersededRequest.
class AppUpdateDownloadService {
 public:
  // Answers whether the system has opened the file.
  using OpenWithSystem = std::function<QCoro::Task<bool>(QString file)>;
  struct Progress {
    std::function<void(qint64 received, std::optional<qint64> total)> onProgress;
    std::function<void()> onVerifying;
  };

  // The packages lie in a folder of their own below the system's directory for what is temporary.
  AppUpdateDownloadService(HttpClient &http, const QString &packageKey, const QString &temporaryDirectory,
                           OpenWithSystem open)
      : m_http(http),
        m_packageKey(packageKey),
        m_root(temporaryDirectory + "/tarsil-app-updates"),
        m_open(std::move(open)) {}

  // Gives the verified file.
  QCoro::Task<QString> download(UpdatePackageInfo package, Progress progress, Wanted stillWanted);

  // Verifies the downloaded file once more, and hands it to the system's installer.
  QCoro::Task<> install(UpdatePackageInfo package, std::function<void()> onLaunching, Wanted stillWanted);

  // What a former run left behind, if the system's installer can't need it any more.
  void removeLeftovers() const;
  // Takes away what was downloaded, unless its installer was opened.
  void discard(bool evenIfOpened = false);

 private:
  struct Download {
    UpdatePackageInfo package;
    QString directory;
    QString file;
    bool installerLaunched = false;
  };

  QCoro::Task<QString> downloadInto(UpdatePackageInfo package, QString digest, QString extension, Progress progress,
                                    Wanted wanted);
  QCoro::Task<> openInstaller(Download download, std::function<void()> onLaunching, Wanted wanted,
                              std::shared_ptr<QString> stage);

  HttpClient &m_http;
  const QString m_packageKey;
  const QString m_root;
  const OpenWithSystem m_open;
  std::optional<Download> m_last;
  QString m_running;  // the directory of a download that isn't complete
  bool m_isBusy = false;
  Existence m_exists;
};

// The digest in lower case. Throws AppUpdateDownloadException if there is none.
QString validatedPackageSha256(const UpdatePackageInfo &package);
// Of the package's file, ".pkg". Throws AppUpdateDownloadException if the package isn't for this computer, or comes
// from an address that can't be trusted.
QString validatedPackageExtension(const UpdatePackageInfo &package, const QString &packageKey);

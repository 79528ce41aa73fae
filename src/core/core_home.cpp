#include "core_home.h"

#include "app_log.h"
#include "private_folder.h"
#include "read_file.h"
#include "replace_file.h"
#include "worker.h"

// The core may run as root, and files that it then makes must stay the user's to change.
static QCoro::Task<> grantAccess(CommandRunner system, QString directory) {
  const QString user = qEnvironmentVariable("USER");
  if (user.isEmpty()) co_return;
  const QString entry =
      "user:" + user +
      " allow list,search,add_file,add_subdirectory,delete,delete_child,file_inherit,directory_inherit";
  try {
    const ProcessRunResult result = co_await system.run({"/bin/chmod", "-R", "+a", entry, directory});
    if (result.exitCode != 0)
      appLog(QStringLiteral("chmod +a exited with %1: %2").arg(result.exitCode).arg(result.standardError.trimmed()),
             LogLevel::warning);
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("chmod +a failed: ") + failure.what(), LogLevel::warning);
  }
}

// A file that the core or the user has replaced stays.
static void copyGeoData(const QString &from, const QString &to) {
  for (const QString name : {"GEOIP.metadb", "GEOIP.dat", "GEOSITE.dat", "ASN.mmdb"}) {
    if (QFile::exists(to + '/' + name)) continue;
    if (const auto bytes = readFile(from + '/' + name))
      replaceFile(to + '/' + name, *bytes);
    else
      appLog(name + " isn't shipped; the core fetches it", LogLevel::info);
  }
}

QCoro::Task<> prepareCoreHome(AppPaths paths, QString shippedData, CommandRunner system) {
  const QString home = paths.homeDirectoryPath();
  try {
    if (!makePrivateFolder(home)) throw std::system_error(errno, std::generic_category(), home.toStdString());
    co_await grantAccess(system, home);
    const auto copy = [=] { copyGeoData(shippedData, home); };
    co_await onWorker(copy);
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("Failed to initialize geo data: ") + failure.what(), LogLevel::error);
    throw;
  }
}

#include "app_paths.h"

#include <QCoreApplication>
#include <QDir>
#include <QStorageInfo>
#include <stdexcept>

AppPaths::AppPaths(const QString &home) : m_home(home) {
  if (home.isEmpty()) throw std::runtime_error("the system has no folder for this application's data");
}

QString AppPaths::downloadsDirectoryPath() const {
  const QString downloads = QStandardPaths::writableLocation(QStandardPaths::DownloadLocation);
  return downloads.isEmpty() ? m_home : downloads;
}

QString AppPaths::profileConfigPath(qint64 profileId) const {
  return profilesDirectoryPath() + u'/' + QString::number(profileId) + ".yaml";
}

QString AppPaths::overrideScriptPath(qint64 scriptId) const {
  return scriptsDirectoryPath() + u'/' + QString::number(scriptId) + ".js";
}

QString shippedProgram(const QString &name) { return QCoreApplication::applicationDirPath() + '/' + name; }

// The system refuses a signature if data stand among the programs.
QString shippedFile(const QString &name) {
  const QDir programs(QCoreApplication::applicationDirPath());
  return QDir::cleanPath(programs.filePath((programs.dirName() == "MacOS" ? "../Resources/" : "") + name));
}

bool isInstalled(const QString &program) {
  const bool isThere = QFile::exists(program);  // it may have been moved while it runs
  return isThere && !program.contains("/AppTranslocation/") && !QStorageInfo(program).isReadOnly();
}

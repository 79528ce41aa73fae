#pragma once

#include <QStandardPaths>

// Where the program keeps its files: in the folder that the system has for this application's data. A test names one of
// its own.
class AppPaths {
 public:
  // Throws when there is no such folder. It need not exist yet.
  explicit AppPaths(const QString &home = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation));

  QString homeDirectoryPath() const { return m_home; }
  QString downloadsDirectoryPath() const;  // the home, where the system has none

  QString coreConfigFilePath() const { return m_home + "/config.yaml"; }
  QString profilesDirectoryPath() const { return m_home + "/profiles"; }
  QString profileConfigPath(qint64 profileId) const;
  QString scriptsDirectoryPath() const { return m_home + "/scripts"; }
  QString overrideScriptPath(qint64 scriptId) const;

 private:
  QString m_home;
};

// What ships with the program: another program that it starts, and a file that it reads. On a Mac they stand in folders
// of their own.
QString shippedProgram(const QString &name);
QString shippedFile(const QString &name);

// Whether a program can be changed, and is there tomorrow. On a Mac, one that was opened where it was downloaded to
// runs from a disk that can't be written, often in a place that the system makes up each time.
bool isInstalled(const QString &program);

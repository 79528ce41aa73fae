#include "replace_file.h"

#include <unistd.h>

#include <QDateTime>
#include <QDir>
#include <QTemporaryFile>
#include <cerrno>
#include <cstdio>
#include <system_error>

// A program that was killed while it wrote couldn't clean up. What is new may be another one's that writes right now.
static void removeAbandoned(const QDir &folder) {
  const QDateTime longAgo = QDateTime::currentDateTime().addSecs(-60);
  for (const QFileInfo &file : folder.entryInfoList({"*.??????.unfinished"}, QDir::Files | QDir::Hidden))
    if (file.lastModified() < longAgo) QFile::remove(file.filePath());
}

static bool sync(const QFile &file) { return fsync(file.handle()) == 0 || errno == EINVAL; }  // not every disk can

static bool moveOver(const QString &from, const QString &to) {
  return std::rename(QFile::encodeName(from).constData(), QFile::encodeName(to).constData()) == 0;
}

void replaceFile(const QString &path, const QByteArray &bytes, QFile::Permissions mode) {
  const QFileInfo info(path);
  QDir().mkpath(info.absolutePath());
  removeAbandoned(info.absoluteDir());

  // Not a QSaveFile, whose leftovers nobody could tell from the user's own files.
  const QString target = info.isSymLink() ? info.symLinkTarget() : path;
  QTemporaryFile beside(target + ".XXXXXX.unfinished");
  QFile &file = beside;
  errno = 0;
  // Unbuffered, or write() counts bytes that a full disk refuses later. The mode comes before the first of them.
  const bool written = file.open(QFile::WriteOnly | QFile::Unbuffered) && file.setPermissions(mode) &&
                       file.write(bytes) == bytes.size() && sync(file) && moveOver(beside.fileName(), target);
  if (!written)
    throw std::system_error(errno ? errno : EIO, std::generic_category(), "can't write " + path.toStdString());
}

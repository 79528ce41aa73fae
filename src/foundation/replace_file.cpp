#include "replace_file.h"

#include <QDir>
#include <QSaveFile>
#include <cerrno>
#include <system_error>

void replaceFile(const QString &path, const QByteArray &bytes, QFile::Permissions mode) {
  QDir().mkpath(QFileInfo(path).absolutePath());
  QSaveFile file(path);
  errno = 0;
  // Unbuffered, or write() counts bytes that a full disk refuses later. The mode comes before the first of them.
  const bool written = file.open(QFile::WriteOnly | QFile::Unbuffered) && file.setPermissions(mode) &&
                       file.write(bytes) == bytes.size() && file.commit();
  if (!written)
    throw std::system_error(errno ? errno : EIO, std::generic_category(), "can't write " + path.toStdString());
}

#include "read_file.h"

#include <QFile>
#include <cerrno>
#include <system_error>

std::optional<QByteArray> readFile(const QString &path) {
  QFile file(path);
  errno = 0;
  const bool opened = file.open(QFile::ReadOnly);
  if (!opened && errno == ENOENT) return {};
  const QByteArray bytes = opened ? file.readAll() : QByteArray();
  if (file.error() != QFile::NoError)
    throw std::system_error(errno ? errno : EIO, std::generic_category(), "can't read " + path.toStdString());
  return bytes;
}

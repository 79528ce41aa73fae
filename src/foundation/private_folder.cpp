#include "private_folder.h"

#include <sys/stat.h>

#include <QDir>
#include <cerrno>

bool makePrivateFolder(const QString &path) {
  QDir().mkpath(QFileInfo(path).path());
  const QByteArray name = QFile::encodeName(path);
  return mkdir(name.constData(), 0700) == 0 || (errno == EEXIST && chmod(name.constData(), 0700) == 0);
}

#include "event_files.h"

#include <unistd.h>

#include <QFileInfo>
#include <cstdio>

#include "read_file.h"

namespace {

// A crash may have left half a line.
bool endsWithinLine(QFile &file) {
  char last = '\n';
  if (file.size() > 0 && file.seek(file.size() - 1)) file.getChar(&last);
  return last != '\n';
}

void sync(const QString &path) {
  QFile file(path);
  if (file.open(QFile::ReadOnly)) fsync(file.handle());
}

// QFile::rename() never overwrites.
bool moveOver(const QString &from, const QString &to) {
  return std::rename(QFile::encodeName(from).constData(), QFile::encodeName(to).constData()) == 0;
}

}  // namespace

void EventFiles::append(const QByteArrayList &lines, bool waitsForDisk) {
  for (const QByteArray &line : lines) appendLine(line);
  if (waitsForDisk) sync(path(0));
}

bool EventFiles::appendLine(const QByteArray &line) {
  const qint64 size = QFileInfo(path(0)).size();
  if (size > 0 && size + line.size() > m_limits.maxBytes && !rotate()) return false;

  QFile file(path(0));
  if (!file.open(QFile::ReadWrite | QFile::Append | QFile::Unbuffered)) return false;
  const qint64 before = file.size();
  const QByteArray bytes = endsWithinLine(file) ? '\n' + line : line;
  if (file.write(bytes) == bytes.size()) return true;
  file.resize(before);  // a full disk took only a part
  return false;
}

// Moves each file to the next number, up to the first number that is free. The oldest is overwritten. After a failure
// nothing is lost, and the next line tries again.
bool EventFiles::rotate() {
  sync(path(0));
  int last = 1;
  while (last < m_limits.keptFiles - 1 && QFile::exists(path(last))) ++last;
  for (int number = last; number > 0; --number)
    if (!moveOver(path(number - 1), path(number))) return false;
  return true;
}

QString EventFiles::readAll() const {
  QByteArray text;
  for (int number = m_limits.keptFiles - 1; number >= 0; --number) {
    text += readFile(path(number)).value_or(QByteArray());
    if (!text.isEmpty() && !text.endsWith('\n')) text += '\n';
  }
  return QString::fromUtf8(text);
}

QString EventFiles::path(int number) const {
  const QString current = m_directory + "/events.jsonl";
  return number == 0 ? current : current + u'.' + QString::number(number);
}

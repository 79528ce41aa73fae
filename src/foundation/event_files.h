#pragma once

#include <QByteArrayList>
#include <QFile>

struct EventLogLimits {
  qint64 maxBytes = 1024 * 1024;  // of one file
  int keptFiles = 3;
};

// The event log on the disk: "events.jsonl" and the older files that followed one another in its place, the newest with
// the number 1.
class EventFiles {
 public:
  EventFiles(const QString &directory, EventLogLimits limits) : m_directory(directory), m_limits(limits) {}

  // Returns when the lines are on the disk, or with the system if that will do. One that can't be written is lost; the
  // next is tried all the same.
  void append(const QByteArrayList &lines, bool waitsForDisk);

  // Oldest first. Throws when a file is there but can't be read.
  QString readAll() const;

 private:
  QString path(int number) const;
  bool appendLine(const QByteArray &line);
  bool rotate();

  QString m_directory;
  EventLogLimits m_limits;
};

#pragma once

#include <QByteArray>
#include <QString>

// A file that gets new content. As long as this lives, the former one lies beside it: it can be put back even if the
// disk has become full.
class ReplacedFile {
 public:
  ReplacedFile(QString path, QByteArray content);
  ~ReplacedFile();
  Q_DISABLE_COPY_MOVE(ReplacedFile)

  // These wait for the disk.
  void write() const;
  void putBack() const;  // unless somebody else has written the file since

 private:
  const QString m_path;
  const QString m_former;
  const QByteArray m_content;
};

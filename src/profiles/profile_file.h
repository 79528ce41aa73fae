#pragma once

#include <QByteArray>
#include <QString>

#include "waiting.h"

class CoreApi;

// Lets the core look at a subscription's document before it becomes a profile's. Throws what is wrong with it.
QCoro::Task<> validateDocument(const CoreApi &core, QByteArray document);

// Puts a new document into a profile's file. As long as this lives, the former one lies beside it: it can be put back
// even if the disk has become full.
class ReplacedFile {
 public:
  ReplacedFile(QString path, QByteArray document);
  ~ReplacedFile();
  Q_DISABLE_COPY_MOVE(ReplacedFile)

  // These wait for the disk.
  void write() const;
  void putBack() const;  // unless somebody else has written the file since

 private:
  const QString m_path;
  const QString m_former;
  const QByteArray m_document;
};

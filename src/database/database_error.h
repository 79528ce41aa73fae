#pragma once

#include <QSqlError>
#include <stdexcept>

// The local database could not be opened, read or written. What was stored before stays as it was.
class DatabaseError : public std::runtime_error {
 public:
  enum class Code {
    damaged,      // the file isn't a database, or something in it can't be read
    newerSchema,  // a newer version of the program wrote it
    locked,       // another program holds it
    diskFull,
    failed
  };

  DatabaseError(Code code, const QString &message) : std::runtime_error(message.toStdString()), m_code(code) {}
  explicit DatabaseError(const QSqlError &error);

  Code code() const { return m_code; }

 private:
  Code m_code;
};

#pragma once

#include <QSqlDatabase>
#include <QSqlQuery>

#include "database_error.h"
#include "record.h"

// Statements with the program's own types, for code that runs on the database's thread. Whatever fails throws a
// DatabaseError.

// Enumerations are stored by their text, times in whole seconds, durations in milliseconds, and lists, sets, maps and
// records as JSON.
template <class T>
QVariant toSql(const T &value) {
  if constexpr (isOptional<T>)
    return value ? toSql(*value) : QVariant();
  else if constexpr (std::is_same_v<T, QString>)
    return value.isNull() ? QString("") : value;  // a null text would be stored as NULL
  else if constexpr (std::is_enum_v<T>)
    return textOf(value);
  else if constexpr (std::is_same_v<T, QDateTime>)
    return value.toMSecsSinceEpoch() / 1000;
  else if constexpr (std::is_same_v<T, std::chrono::microseconds>)
    return qint64(value.count() / 1000);
  else if constexpr (std::is_integral_v<T>)
    return value;
  else
    return QString::fromUtf8(dumpJson(value));
}

// Throw a FormatError for a value of another kind.
qint64 numberFromSql(const QVariant &value);
QString textFromSql(const QVariant &value);

template <class T>
T fromSql(const QVariant &value) {
  if constexpr (isOptional<T>) {
    if (value.isNull()) return {};
    return fromSql<typename T::value_type>(value);
  } else if constexpr (std::is_same_v<T, QString>) {
    return textFromSql(value);
  } else if constexpr (std::is_enum_v<T>) {
    return enumFromText<T>(textFromSql(value));
  } else if constexpr (std::is_same_v<T, QDateTime>) {
    return QDateTime::fromSecsSinceEpoch(numberFromSql(value));
  } else if constexpr (std::is_same_v<T, std::chrono::microseconds>) {
    return std::chrono::milliseconds(numberFromSql(value));
  } else if constexpr (std::is_same_v<T, bool>) {
    return numberFromSql(value) != 0;
  } else if constexpr (std::is_integral_v<T>) {
    const qint64 number = numberFromSql(value);
    if (!std::in_range<T>(number)) throw FormatError("a number in range is expected");
    return T(number);
  } else {
    return fromJson<T>(parseJson(textFromSql(value).toUtf8()));
  }
}

QSqlQuery prepare(const QSqlDatabase &database, const QString &statement);
void execute(QSqlQuery &query);

// The values stand as :1, :2 … in the statement.
template <class... Values>
QSqlQuery execute(const QSqlDatabase &database, const QString &statement, const Values &...values) {
  QSqlQuery query = prepare(database, statement);
  int place = 0;
  (query.bindValue(":" + QString::number(++place), toSql(values)), ...);
  execute(query);
  return query;
}

// Goes to the next row, if there is one.
bool next(QSqlQuery &query);

class SqlTransaction {
 public:
  explicit SqlTransaction(const QSqlDatabase &database);
  ~SqlTransaction();  // takes back what wasn't committed
  Q_DISABLE_COPY_MOVE(SqlTransaction)

  void commit();

 private:
  QSqlDatabase m_database;
  bool m_committed = false;
};

// All that the function does happens, or nothing of it.
template <class Function>
std::invoke_result_t<Function, const QSqlDatabase &> inTransaction(const QSqlDatabase &database, Function function) {
  SqlTransaction transaction(database);
  if constexpr (std::is_void_v<decltype(function(database))>) {
    function(database);
    transaction.commit();
  } else {
    const auto result = function(database);
    transaction.commit();
    return result;
  }
}

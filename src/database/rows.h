#pragma once

#include "sql.h"

// Which column holds which field of a record. A column may also hold what a function makes of the record; such a one is
// only written.
template <class Source>
struct Column {
  const char *name;
  Source source;
  constexpr Column(const char *name, Source source) : name(name), source(source) {}
};

template <class... Sources>
QStringList columnNames(const std::tuple<Column<Sources>...> &columns) {
  return std::apply([](const auto &...column) { return QStringList{"\"" + QString(column.name) + "\"" ...}; }, columns);
}

template <class Record, class Source>
void readColumn(const QVariant &value, const Column<Source> &column, Record &record) {
  auto &field = record.*column.source;
  try {
    field = fromSql<std::remove_cvref_t<decltype(field)>>(value);
  } catch (const FormatError &error) {
    throw DatabaseError(DatabaseError::Code::damaged,
                        QStringLiteral("The database holds a damaged value in %1: %2").arg(column.name, error.what()));
  }
}

// `rest` is the statement from FROM on. One row that can't be read fails the whole.
template <class Record, class... Sources, class... Values>
QList<Record> selectAll(const QSqlDatabase &database, const std::tuple<Column<Sources>...> &columns,
                        const QString &rest, const Values &...values) {
  QSqlQuery query = execute(database, "SELECT " + columnNames(columns).join(", ") + " " + rest, values...);
  QList<Record> records;
  while (next(query)) {
    Record &record = records.emplaceBack();
    int place = 0;
    std::apply([&](const auto &...column) { (readColumn(query.value(place++), column, record), ...); }, columns);
  }
  return records;
}

// Inserts rows, or updates those whose key, the first column, exists.
template <class Record, class... Sources>
void upsertAll(const QSqlDatabase &database, const QString &table, const std::tuple<Column<Sources>...> &columns,
               const QList<Record> &records) {
  const QStringList names = columnNames(columns);
  QStringList updates;
  for (const QString &name : names.mid(1)) updates.append(name + " = excluded." + name);
  QSqlQuery query = prepare(
      database,
      QStringLiteral("INSERT INTO %1 (%2) VALUES (%3) ON CONFLICT (%4) DO UPDATE SET %5")
          .arg(table, names.join(", "), QStringList(names.size(), "?").join(", "), names.first(), updates.join(", ")));
  for (const Record &record : records) {
    int place = 0;
    std::apply(
        [&](const auto &...column) { (query.bindValue(place++, toSql(std::invoke(column.source, record))), ...); },
        columns);
    execute(query);
  }
}

#pragma once

#include "app_database.h"
#include "outcome.h"
#include "waiting.h"

// Something that the database can tell, once or again after each change:
//
//   const QList<Profile> profiles = co_await ProfilesDao(database).selectAllOrdered().read();
//
//   RulesDao(database).addedRules(profileId).watch(this, [this](const Outcome<QList<Rule>> &rules) { … });
template <class T>
class Query {
 public:
  using Function = std::function<T(const QSqlDatabase &)>;
  using Tell = std::function<void(const Outcome<T> &)>;

  Query(AppDatabase &database, Tables tables, Function function)
      : m_database(&database), m_tables(tables), m_function(std::move(function)) {}

  QCoro::Task<T> read() const { return m_database->read(m_function); }

  // Tells the result soon and after each change of the tables, as long as the owner lives. While a write to them runs
  // it is silent: what the screen shows is ahead of the database then, and an older result would take the change back.
  void watch(const QObject *owner, Tell tell) const {
    const auto reads = std::make_shared<StillWanted>();
    const auto readAnew = [=, query = *this] { detach(query.tellOnce(tell, reads->begin())); };
    QObject::connect(m_database, &AppDatabase::writeBegan, owner, [tables = m_tables, reads](Tables written) {
      if (written & tables) reads->begin();  // drops the result that is under way
    });
    QObject::connect(m_database, &AppDatabase::writeEnded, owner,
                     [database = m_database, tables = m_tables, readAnew](Tables written) {
                       if (written & tables && !database->isWriting(tables)) readAnew();
                     });
    readAnew();
  }

 private:
  QCoro::Task<> tellOnce(Tell tell, Wanted wanted) const {
    const Outcome<T> outcome = co_await outcomeOf(read());
    if (wanted()) tell(outcome);
  }

  AppDatabase *m_database;
  Tables m_tables;
  Function m_function;
};

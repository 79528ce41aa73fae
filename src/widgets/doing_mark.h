#pragma once

#include "busy_mark.h"

// A BusyMark for buttons of which only one works at a time: it also tells which.
class DoingMark {
 public:
  explicit DoingMark(std::function<void()> changed)
      : m_busy([this, changed = std::move(changed)] {
          if (!m_busy) m_doing.clear();
          changed();
        }) {}

  operator bool() const { return m_busy; }
  const QString &doing() const { return m_doing; }  // empty if nothing is done

  template <class T>
  QCoro::Task<Outcome<T>> during(const QString &doing, Wanted wanted, QCoro::Task<T> task) {
    m_doing = doing;
    return m_busy.during(std::move(wanted), std::move(task));
  }

 private:
  QString m_doing;
  BusyMark m_busy;
};

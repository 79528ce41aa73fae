#pragma once

#include <QQmlEngine>

#include "doing_mark.h"
#include "payment_reconnect_watcher.h"

// One visit to a service of the partner that has a page of its own in his store: what is sold there is put together,
// not chosen from products. It belongs to the account with which the user came, acts only while he looks at it, and
// does one thing at a time.
class SolvaServicePage : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  Q_PROPERTY(bool paused READ isPaused NOTIFY changed)
  Q_PROPERTY(bool free READ isFree NOTIFY changed)     // for what the user wants
  Q_PROPERTY(QString doing READ doing NOTIFY changed)  // by a name that its button knows

 public:
  // All that the page shows just now, anew: for whoever comes to it or comes back, and for whoever wants it. It tells
  // what the store doesn't answer, and fails, to be tried again.
  virtual QCoro::Task<> load(Wanted wanted) = 0;
  // Whether the user sees it just now. It is loaded when he comes back.
  std::function<bool()> isOnScreen = [] { return true; };

  bool isPaused() const { return !m_watcher.mayActProvider.read(); }
  bool isFree() const { return !isPaused() && !m_busy; }
  QString doing() const { return m_busy.doing(); }

 signals:
  void changed();
  void outdated();  // what it shows is to be loaded again

 protected:
  SolvaServicePage(const AppState &state, const WindowActivity &window);

  const QString &owner() const { return m_watcher.accountKey; }

  // Until the user looks elsewhere, or the page calls for another one.
  Wanted thisVisit() const { return m_visit; }
  void beginVisit();

  // Loads a part for itself. If that fails, the whole is loaded again.
  QCoro::Task<> loadApart(QCoro::Task<> part);

  template <class T>
  QCoro::Task<Outcome<T>> during(QString doing, QCoro::Task<T> task) {
    return m_busy.during(doing, m_exists, std::move(task));
  }

 private:
  const PaymentReconnectWatcher m_watcher;
  DoingMark m_busy{[this] { emit changed(); }};
  StillWanted m_visits;
  Wanted m_visit = m_visits.begin();
  Existence m_exists;
};

#pragma once

#include <QObject>
#include <QPointer>
#include <functional>

#include "ordered.h"
#include "shared_result.h"

// Tells whether the program may use the network for work that the user didn't ask for: only while its window is in use,
// the network is there and the account isn't in offline mode. What has to wait can be left here.
class ForegroundActionQueue : public QObject {
  Q_OBJECT
 public:
  bool isOpen() const { return isLookedAt() && m_networkAvailable; }
  // The same for work whose failure the user sees: without a network he learns that there is none.
  bool isLookedAt() const { return m_windowActive && !m_suspended; }
  bool isNetworkAvailable() const { return m_networkAvailable; }

  // Rises each time it closes. Who waited compares it: the queue may have been closed in between and be open again.
  int closeCount() const { return m_closeCount; }
  int networkChangeCount() const { return m_networkChangeCount; }

  // Runs the action when the queue opens next, unless its owner is gone. An owner has one action, the latest.
  void enqueue(const QObject *owner, std::function<void()> action);
  // Waits until it opens next. By then it may be closed again.
  QCoro::Task<> opening() const { return m_opening.join(); }

  void setWindowActive(bool active);
  void setSuspended(bool offline);
  void setNetworkAvailable(bool available);

 signals:
  void changed();  // opened, closed, or the network is another

 private:
  bool change(bool &condition, bool value);
  void runWaiting();

  struct Waiting {
    QPointer<const QObject> owner;
    std::function<void()> action;
  };

  bool m_windowActive = true;
  bool m_networkAvailable = true;
  bool m_suspended = false;
  int m_closeCount = 0;
  int m_networkChangeCount = 0;
  OrderedMap<const QObject *, Waiting> m_waiting;
  SharedResult<> m_opening;
};

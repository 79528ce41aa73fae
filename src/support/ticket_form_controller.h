#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "ticket_sync_api.h"

struct AppState;

// Makes a ticket of what the user has written. That stays here until it has arrived, whether or not the form is open.
class TicketFormController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QString subject MEMBER m_subject NOTIFY changed)
  Q_PROPERTY(int priority MEMBER m_priority NOTIFY changed)  // 0 low, 1 normal, 2 high
  Q_PROPERTY(QString message MEMBER m_message NOTIFY changed)
  Q_PROPERTY(bool submitting READ submitting NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)

 public:
  TicketFormController(const AppState &state, TicketSyncApi &api);

  // Whether a ticket whose answer was lost is there after all.
  QCoro::Task<bool> hasArrived();

  bool submitting() const { return m_submitting; }
  bool failed() const { return m_failed; }

  Q_INVOKABLE void submit();

 signals:
  void changed();
  void closeWanted(bool isCreated);

 private:
  QCoro::Task<> create();
  void forget();

  const AppState &m_state;
  TicketSyncApi &m_api;
  QString m_subject;
  int m_priority = 1;
  QString m_message;
  bool m_failed = false;
  const UnansweredNote m_note = UnansweredNote::inMemory();
  BusyMark m_submitting{[this] { emit changed(); }};
  Existence m_exists;
  const Wanted m_isSameAccount;
};

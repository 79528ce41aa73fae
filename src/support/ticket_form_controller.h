#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "ticket_sync_api.h"

struct AppState;

// Makes a ticket of what the user has written. If that fails, it stays in the form.
class TicketFormController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool submitting READ submitting NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)

 public:
  // The note outlives the form: a ticket whose answer was lost may be there although the form was closed.
  TicketFormController(const AppState &state, TicketSyncApi &api, UnansweredNote note = UnansweredNote::inMemory());

  bool submitting() const { return m_submitting; }
  bool failed() const { return m_failed; }

  // Priorities: 0 low, 1 normal, 2 high
  Q_INVOKABLE void submit(const QString &subject, int priority, const QString &message);

 signals:
  void changed();
  void closeWanted(bool isCreated);

 private:
  QCoro::Task<> create(NewTicket ticket);

  const AppState &m_state;
  TicketSyncApi &m_api;
  bool m_failed = false;
  const UnansweredNote m_note;
  BusyMark m_submitting{[this] { emit changed(); }};
  Existence m_exists;
  const Wanted m_isSameAccount;
};

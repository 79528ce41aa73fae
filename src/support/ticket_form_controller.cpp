#include "ticket_form_controller.h"

#include "app_controller.h"
#include "app_state.h"

TicketFormController::TicketFormController(const AppState &state, TicketSyncApi &api, UnansweredNote note)
    : m_state(state), m_api(api), m_note(std::move(note)), m_isSameAccount(whileSameAccount(m_exists, state)) {}

void TicketFormController::submit(const QString &subject, int priority, const QString &message) {
  if (m_submitting) return;
  const bool isCurrent = m_isSameAccount() && m_state.sessionProvider.read() && !m_state.offlineModeProvider.read();
  if (!isCurrent) return emit closeWanted(false);
  detach(create({.subject = subject.trimmed(), .level = priority, .message = message.trimmed()}));
}

QCoro::Task<> TicketFormController::create(NewTicket ticket) {
  m_failed = false;
  const auto session = m_state.sessionProvider.read();
  const auto created = co_await m_submitting.during(m_exists, m_api.createTicket(session, ticket, m_note));
  m_failed = !created.value;
  emit changed();
  if (created.value) emit closeWanted(true);
}

#include "ticket_form_controller.h"

#include "app_controller.h"
#include "app_state.h"

TicketFormController::TicketFormController(const AppState &state, TicketSyncApi &api)
    : m_state(state), m_api(api), m_isSameAccount(whileSameAccount(m_exists, state)) {}

QCoro::Task<bool> TicketFormController::hasArrived() {
  m_failed = false;
  const bool isThere = co_await whileWanted(m_isSameAccount, m_api.hasArrived(m_state.sessionProvider.read(), m_note));
  if (isThere) forget();
  co_return isThere;
}

void TicketFormController::submit() {
  if (m_submitting) return;
  const bool isCurrent = m_isSameAccount() && m_state.sessionProvider.read() && !m_state.offlineModeProvider.read();
  if (!isCurrent) return emit closeWanted(false);
  detach(create());
}

QCoro::Task<> TicketFormController::create() {
  m_failed = false;
  const NewTicket ticket{.subject = m_subject.trimmed(), .level = m_priority, .message = m_message.trimmed()};
  const auto session = m_state.sessionProvider.read();
  const auto created = co_await m_submitting.during(m_exists, m_api.createTicket(session, ticket, m_note));
  m_failed = !created.value;
  emit changed();
  if (!created.value) co_return;
  forget();
  emit closeWanted(true);
}

// Tells nobody: the form fades with what was sent.
void TicketFormController::forget() {
  m_subject.clear();
  m_priority = 1;
  m_message.clear();
}

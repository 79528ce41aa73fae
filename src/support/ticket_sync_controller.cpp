#include "ticket_sync_controller.h"

#include "app_controller.h"
#include "app_state.h"
#include "dialogs.h"
#include "failure_as.h"
#include "ticket_detail_controller.h"
#include "ticket_texts.h"
#include "toast_host.h"

using namespace std::chrono_literals;

TicketSyncController::TicketSyncController(const Services &services, TicketSyncApi &api)
    : m_services(services),
      m_api(api),
      m_view(services, PageLabel::tools,
             {.load = [this](Wanted wanted) { return load(wanted); }, .reset = [this] { forget(); }}),
      m_poll(services, [this] { return pollCounts(); }, {.interval = 120s, .isDueOnReturn = true}) {}

void TicketSyncController::forget() {
  m_list.reset();
  m_lists.begin();
  m_countChanges.begin();
  m_tickets.clear();
  m_rows.setNames({});
  m_counts = {};
  m_hasMore = m_isLoaded = m_failed = m_isStale = false;
  m_status = 0;
  m_poll.restart();
  emit changed();
  emit statusChanged();
}

void TicketSyncController::setStatus(int status) {
  if (status == m_status) return refresh();
  m_status = status;
  m_tickets.clear();
  m_rows.setNames({});
  m_hasMore = m_isLoaded = m_failed = false;
  emit changed();
  emit statusChanged();
  reloadChanged();
}

void TicketSyncController::refresh() { m_view.requestReload(); }

// What is on its way is too old.
void TicketSyncController::reloadChanged() {
  m_isStale = true;
  m_countChanges.begin();
  m_view.requestReload();
}

QCoro::Task<> TicketSyncController::load(Wanted wanted) {
  const bool isStale = std::exchange(m_isStale, false);
  const bool hasNew = std::exchange(m_hasNew, false);
  const auto fetch = [this](Wanted stillWanted) {
    return m_api.fetchTickets(m_services.state.sessionProvider.read(), m_status, 1, stillWanted);
  };
  m_failed &= m_view.isRetrying();
  m_lists.begin();
  const auto page = co_await m_loading.during(m_exists, m_list.run(fetch, wanted, isStale));
  if (page.failure) {
    m_isStale |= isStale;
    m_hasNew |= hasNew;
  }
  if (failureAs<SupersededRequest>(page.failure)) co_return;
  m_failed = !page.value;
  if (page.value) {
    m_isLoaded = true;
    m_page = 1;
    m_hasMore = page.value->hasMore;
    takeCounts(page.value->counts);
    showTickets(page.value->items);
    if (hasNew) emit created();
  }
  emit changed();
  if (page.failure) std::rethrow_exception(page.failure);
}

void TicketSyncController::loadMore() {
  if (m_hasMore && !m_loading && m_view.canLoad()) detach(loadNext());
}

QCoro::Task<> TicketSyncController::loadNext() {
  const Wanted isContinued = m_lists.begin();
  m_failed = false;
  const auto session = m_services.state.sessionProvider.read();
  const auto page =
      co_await m_loading.during(isContinued, m_api.fetchTickets(session, m_status, m_page + 1, isContinued));
  m_failed = !page.value;
  if (page.value) {
    ++m_page;
    m_hasMore = page.value->hasMore;
    takeCounts(page.value->counts);
    // One that has moved to this page meanwhile keeps its place.
    QList<TicketSummaryItem> tickets = m_tickets;
    for (const TicketSummaryItem &ticket : page.value->items) {
      const auto known = std::ranges::find(tickets, ticket.id, &TicketSummaryItem::id);
      if (known == tickets.end())
        tickets.append(ticket);
      else
        *known = ticket;
    }
    showTickets(tickets);
  }
  emit changed();
}

QCoro::Task<bool> TicketSyncController::pollCounts() {
  const Wanted isLatest = m_countChanges.begin();
  const TicketCounts counts =
      co_await whileWanted(isLatest, m_api.fetchCounts(m_services.state.sessionProvider.read()));
  takeCounts(counts);
  emit changed();
  co_return true;
}

void TicketSyncController::takeCounts(const TicketCounts &counts) {
  m_countChanges.begin();
  const TicketCounts former = std::exchange(m_counts, counts);
  if (former.open > 0 && counts.unread > former.unread) emit answered();
}

void TicketSyncController::showTickets(const QList<TicketSummaryItem> &tickets) {
  m_tickets = tickets;
  QStringList ids;
  for (const TicketSummaryItem &ticket : tickets) ids.append(QString::number(ticket.id));
  m_rows.setNames(ids);
}

QVariantMap TicketSyncController::describe(const QString &id) const {
  const TicketSummaryItem &ticket = *std::ranges::find(m_tickets, id.toLongLong(), &TicketSummaryItem::id);
  return {{"id", id},
          {"subject", ticket.subject},
          {"details", ticketStateText(ticket.isClosed, ticket.isReplied) + " · " + ticketTimeText(ticket.updatedAt)},
          {"unread", ticket.isUnread}};
}

void TicketSyncController::openForm() {
  if (!m_opening && m_view.canLoad()) detach(showForm());
}

QCoro::Task<> TicketSyncController::showForm() {
  const AppState &state = m_services.state;
  TicketFormController &form = m_forms.try_emplace(state.ruleAccountKeyProvider.read(), state, m_api).first->second;
  const auto former = co_await m_opening.during(whileSameAccount(m_exists, state), form.hasArrived());
  if (former.value != true) {
    const QVariantMap properties{{"form", QVariant::fromValue(&form)}};
    const QVariant isCreated =
        co_await whileWanted(m_exists, m_services.dialogs.show("Tarsil/Support/NewTicketDialog.qml", properties));
    if (!isCreated.toBool()) co_return;
  }
  m_services.toasts.showNow(qtTrId("ticketCreated"));
  m_hasNew = true;
  if (m_status == 0)
    reloadChanged();
  else
    setStatus(0);
}

void TicketSyncController::openTicket(const QString &id) { detach(showTicket(id.toLongLong())); }

QCoro::Task<> TicketSyncController::showTicket(qint64 id) {
  const auto draft = m_drafts.try_emplace(id, std::make_shared<TicketDraft>()).first->second;
  const std::unique_ptr<TicketDetailController, QScopedPointerDeleteLater> ticket(
      new TicketDetailController(m_services, m_api, id, draft));
  connect(ticket.get(), &TicketDetailController::ticketChanged, this, &TicketSyncController::reloadChanged);
  const QVariantMap properties{{"ticket", QVariant::fromValue(ticket.get())}};
  co_await whileWanted(m_exists, m_services.dialogs.show("Tarsil/Support/TicketDetailDialog.qml", properties));
  emit left(QString::number(id));
}

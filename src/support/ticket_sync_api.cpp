#include "ticket_sync_api.h"

#include <QUrlQuery>

#include "account_api.h"
#include "api_replies.h"

using namespace std::chrono_literals;

constexpr int ticketsOnPage = 30;

bool TicketSummaryItem::operator==(const TicketSummaryItem &) const = default;
bool TicketMessage::operator==(const TicketMessage &) const = default;
bool TicketDetail::operator==(const TicketDetail &) const = default;
bool UnansweredText::operator==(const UnansweredText &) const = default;

PlainFields UnansweredText::fields() {
  static const auto list = plainFields(Field{"text", &UnansweredText::text}, Field{"before", &UnansweredText::before});
  return list;
}

static HttpRequest ticketRequest(const SignedInSession &session, const QString &operation) {
  HttpRequest request = authorizedRequest(session, "/api/v1/user/" + operation);
  request.limits.connect = 10s;
  request.limits.receive = 10s;
  return request;
}

static FormatError invalid() { return FormatError("Invalid ticket response"); }

static QCoro::Task<Json> dataOf(HttpResponse response) {
  if (!response.isSuccess()) co_await readApiObject(response, {}, {});  // throws with the server's own words
  const Json reply = co_await readJsonBody(response);
  const bool isRefusal = !reply.is_object() || !reply.contains("data") || reply["data"] == false ||
                         (reply.contains("status") && reply["status"] == 0);
  if (isRefusal) throw invalid();
  co_return Json(reply["data"]);
}

static QCoro::Task<Json> read(XboardApiClient &api, HttpRequest request, Wanted stillWanted) {
  const ApiOperation operation{.retry = readOnly, .stillWanted = stillWanted, .isLogged = false};
  co_return co_await dataOf(co_await api.send(request, operation));
}

namespace {

// Whole numbers also as text; anything else counts as 0.
class TicketObject {
 public:
  explicit TicketObject(const Json &json) : m_json(json) {
    if (!json.is_object()) throw invalid();
  }

  Json member(const char *name) const { return m_json.value(name, Json()); }
  qint64 number(const char *name) const { return readLooseText(member(name)).toLongLong(); }
  QString text(const char *name) const { return readLooseText(member(name)); }
  bool isTrue(const char *name) const { return member(name) == true; }

  template <class Read>
  auto list(const char *name, Read readItem) const {
    const Json items = member(name);
    if (!items.is_array()) throw invalid();
    QList<decltype(readItem(TicketObject(m_json)))> list;
    for (const Json &item : items) list.append(readItem(TicketObject(item)));
    return list;
  }

 private:
  const Json &m_json;
};

TicketSummaryItem readItem(const TicketObject &item) {
  return {.id = item.number("id"),
          .subject = item.text("subject"),
          .isClosed = item.number("status") == 1,
          .isReplied = item.number("reply_status") == 0,
          .updatedAt = item.number("updated_at"),
          .isUnread = item.isTrue("unread")};
}

TicketMessage readMessage(const TicketObject &message) {
  return {.id = message.number("id"),
          .isMine = message.isTrue("is_me") || message.member("is_me") == 1,
          .message = message.text("message"),
          .createdAt = message.number("created_at")};
}

TicketCounts readCounts(const TicketObject &data) {
  return {data.number("unread_count"), data.number("open_count"), data.number("closed_count")};
}

}  // namespace

QCoro::Task<TicketPage> TicketSyncApi::fetchTickets(Session session, int status, int page, Wanted stillWanted) {
  const QString query = QString("?status=%1&page=%2&limit=%3").arg(status).arg(page).arg(ticketsOnPage);
  const Json data = co_await read(m_api, ticketRequest(*session, "ticket-sync/fetch" + query), stillWanted);
  const TicketObject list(data);
  co_return {.items = list.list("items", readItem), .hasMore = list.isTrue("has_more"), .counts = readCounts(list)};
}

QCoro::Task<TicketCounts> TicketSyncApi::fetchCounts(Session session, Wanted stillWanted) {
  const Json data = co_await read(m_api, ticketRequest(*session, "ticket-sync/summary"), stillWanted);
  co_return readCounts(TicketObject(data));
}

QCoro::Task<TicketDetail> TicketSyncApi::fetchDetail(Session session, qint64 id, Wanted stillWanted) {
  const QString query = "?id=" + QString::number(id);
  const Json data = co_await read(m_api, ticketRequest(*session, "ticket-sync/detail" + query), stillWanted);
  const TicketObject ticket(data);
  co_return {.id = ticket.number("id"),
             .subject = ticket.text("subject"),
             .isClosed = ticket.number("status") == 1,
             .latestReplyId = ticket.number("latest_reply_id"),
             .messages = ticket.list("messages", readMessage)};
}

QCoro::Task<> TicketSyncApi::markRead(Session session, qint64 id, qint64 latestReplyId) {
  const Fields fields{{"ticket_id", QString::number(id)}, {"last_read_message_id", QString::number(latestReplyId)}};
  const HttpRequest request = withForm(ticketRequest(*session, "ticket-sync/read"), fields);
  co_await dataOf(co_await m_api.send(request, {.isLogged = false}));
}

QCoro::Task<> TicketSyncApi::createTicket(Session session, NewTicket ticket, UnansweredNote note) {
  const Fields fields{
      {"subject", ticket.subject}, {"level", QString::number(ticket.level)}, {"message", ticket.message}};
  const Find find = [=, this] { return findTickets(session, ticket.subject); };
  co_await sendOnce(withForm(ticketRequest(*session, "ticket/save"), fields), ticket.subject, find, note);
}

QCoro::Task<> TicketSyncApi::reply(Session session, qint64 id, QString message, UnansweredNote note) {
  const Fields fields{{"id", QString::number(id)}, {"message", message}};
  const Find find = [=, this] { return findReplies(session, id, message); };
  co_await sendOnce(withForm(ticketRequest(*session, "ticket/reply"), fields), message, find, note);
}

// Closing it twice does no harm.
QCoro::Task<> TicketSyncApi::closeTicket(Session session, qint64 id) {
  const HttpRequest request = withForm(ticketRequest(*session, "ticket/close"), {{"id", QString::number(id)}});
  const auto closed = co_await m_api.sendOnce(request, {.isLogged = false});
  const auto accepted = closed.value ? co_await outcomeOf(dataOf(*closed.value)) : Outcome<Json>{{}, closed.failure};
  if (accepted.failure && !(co_await fetchDetail(session, id)).isClosed) accepted.get();
}

// The backend may write line ends in its own way.
static bool isAlike(const QString &a, const QString &b) { return a.simplified() == b.simplified(); }

// Nothing says that new ones come first.
QCoro::Task<TicketSyncApi::Found> TicketSyncApi::findTickets(Session session, QString subject) {
  Found found;
  TicketPage page{.hasMore = true};
  for (int number = 1; page.hasMore; ++number) {
    page = co_await fetchTickets(session, 0, number);
    page.hasMore &= !page.items.isEmpty();
    for (const TicketSummaryItem &ticket : page.items) {
      found.all.append(ticket.id);
      if (isAlike(ticket.subject, subject)) found.alike.append(ticket.id);
    }
  }
  co_return Found(found);
}

TicketSyncApi::Found TicketSyncApi::repliesIn(const TicketDetail &ticket, const QString &message) {
  Found found;
  for (const TicketMessage &written : ticket.messages) {
    found.all.append(written.id);
    if (written.isMine && isAlike(written.message, message)) found.alike.append(written.id);
  }
  return found;
}

QCoro::Task<TicketSyncApi::Found> TicketSyncApi::findReplies(Session session, qint64 id, QString message) {
  co_return repliesIn(co_await fetchDetail(session, id), message);
}

bool TicketSyncApi::isNew(const Found &found, const UnansweredText &sent) {
  return std::ranges::any_of(found.alike, [&](qint64 id) { return !sent.before.contains(id); });
}

bool TicketSyncApi::hasArrived(const TicketDetail &ticket, const UnansweredText &reply) {
  return isNew(repliesIn(ticket, reply.text), reply);
}

QCoro::Task<bool> TicketSyncApi::hasArrived(Session session, UnansweredNote note) {
  const auto former = note.read();
  if (!former) co_return false;
  const bool isThere = isNew(co_await findTickets(session, former->text), *former);
  if (isThere) co_await note.write({});
  co_return isThere;
}

QCoro::Task<> TicketSyncApi::sendOnce(HttpRequest request, QString text, Find find, UnansweredNote note) {
  const Found present = co_await find();
  const auto former = note.read();
  if (former && isAlike(former->text, text) && isNew(present, *former)) co_return co_await note.write({});

  const UnansweredText unanswered{text, present.all};
  co_await note.write(unanswered);
  const auto sent = co_await m_api.sendOnce(request, {.isLogged = false});
  const auto accepted = sent.value ? co_await outcomeOf(dataOf(*sent.value)) : Outcome<Json>{{}, sent.failure};
  const bool hasArrived = !accepted.failure || (sent.mayHaveTakenEffect && isNew(co_await find(), unanswered));
  // What isn't there yet may still arrive: a slow backend takes it when nobody waits any more.
  if (hasArrived || !sent.mayHaveTakenEffect) co_await note.write({});
  if (!hasArrived) accepted.get();
}

static QCoro::Task<> keep(std::shared_ptr<std::optional<UnansweredText>> kept, std::optional<UnansweredText> text) {
  *kept = std::move(text);
  co_return;
}

UnansweredNote UnansweredNote::inMemory() {
  const auto kept = std::make_shared<std::optional<UnansweredText>>();
  return {.read = [kept] { return *kept; },
          .write = [kept](std::optional<UnansweredText> text) { return keep(kept, std::move(text)); }};
}

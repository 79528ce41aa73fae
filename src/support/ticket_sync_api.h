#pragma once

#include <memory>

#include "record.h"
#include "waiting.h"

struct HttpRequest;
struct SignedInSession;
class XboardApiClient;

// A ticket as the list of them tells it. All times are Unix seconds.
struct TicketSummaryItem {
  qint64 id = 0;
  QString subject;
  bool isClosed = false;
  bool isReplied = false;  // support wrote last
  qint64 updatedAt = 0;
  bool isUnread = false;
  bool operator==(const TicketSummaryItem &) const;
};

struct TicketCounts {
  qint64 unread = 0;
  qint64 open = 0;
  qint64 closed = 0;
};

struct TicketPage {
  QList<TicketSummaryItem> items;
  bool hasMore = false;
  TicketCounts counts;
};

struct TicketMessage {
  qint64 id = 0;
  bool isMine = false;
  QString message;
  qint64 createdAt = 0;
  bool operator==(const TicketMessage &) const;
};

struct TicketDetail {
  qint64 id = 0;
  QString subject;
  bool isClosed = false;
  qint64 latestReplyId = 0;
  QList<TicketMessage> messages;  // oldest first
  bool operator==(const TicketDetail &) const;
};

struct NewTicket {
  QString subject;
  int level = 1;  // 0 low, 1 normal, 2 high
  QString message;
};

// A ticket's subject, or a reply, that was sent and not answered yet. What was there before it tells later whether it
// arrived.
struct UnansweredText {
  QString text;
  QList<qint64> before;  // ids of tickets, or of messages
  static PlainFields fields();
  bool operator==(const UnansweredText &) const;
};

// Keeps it until an answer or a look has told. Who must not send it again after a new start either keeps it on the
// disk.
struct UnansweredNote {
  std::function<std::optional<UnansweredText>()> read;
  std::function<QCoro::Task<>(std::optional<UnansweredText>)> write;

  static UnansweredNote inMemory();
};

// Support tickets at the account API. All throw what kept the answer from coming, XboardAuthException for a refusal,
// and FormatError for an answer that isn't what it should be.
//
// What is written arrives once: after a lost answer they look whether it is there before they tell of a failure. If
// that can't be found out either, the next call with the same note looks first.
class TicketSyncApi {
 public:
  using Session = std::shared_ptr<const SignedInSession>;

  explicit TicketSyncApi(XboardApiClient &api) : m_api(api) {}

  QCoro::Task<TicketPage> fetchTickets(Session session, int status, int page, Wanted stillWanted = {});  // from 1
  QCoro::Task<TicketCounts> fetchCounts(Session session, Wanted stillWanted = {});
  QCoro::Task<TicketDetail> fetchDetail(Session session, qint64 id, Wanted stillWanted = {});
  QCoro::Task<> markRead(Session session, qint64 id, qint64 latestReplyId);

  QCoro::Task<> createTicket(Session session, NewTicket ticket, UnansweredNote note);
  // Whether the ticket of the note is there after all. It is then settled.
  QCoro::Task<bool> hasArrived(Session session, UnansweredNote note);
  QCoro::Task<> reply(Session session, qint64 id, QString message, UnansweredNote note);
  static bool hasArrived(const TicketDetail &ticket, const UnansweredText &reply);
  QCoro::Task<> closeTicket(Session session, qint64 id);

 private:
  using Fields = QList<std::pair<QString, QString>>;
  // All that is there by id, and which of it is like what is sent.
  struct Found {
    QList<qint64> all;
    QList<qint64> alike;
  };
  using Find = std::function<QCoro::Task<Found>()>;
  static bool isNew(const Found &found, const UnansweredText &sent);
  static Found repliesIn(const TicketDetail &ticket, const QString &message);

  QCoro::Task<Found> findTickets(Session session, QString subject);
  QCoro::Task<Found> findReplies(Session session, qint64 id, QString message);
  QCoro::Task<> sendOnce(HttpRequest request, QString text, Find find, UnansweredNote note);

  XboardApiClient &m_api;
};

#pragma once

#include "invite_records.h"
#include "ticket_sync_api.h"

class Preferences;

// What the user wants to have paid out.
struct WithdrawalRequest {
  QString method;  // in his language
  qint64 cents = 0;
  QString account;
};

// Asks support by a ticket to pay commission out. Two tickets could be paid twice: where the answer is lost, the list
// of open tickets tells whether the request arrived, and until it has told, what to look for is kept on the disk.
class CommissionWithdrawal {
 public:
  CommissionWithdrawal(XboardApiClient &api, Preferences &preferences) : m_tickets(api), m_preferences(preferences) {}

  // Whether a former request of the account, whose answer was lost, has arrived after all. Nothing is sent before this
  // is known; throws if it can't be.
  QCoro::Task<bool> hasArrived(InviteRequests::Session session, QString account);
  // Throws if it didn't arrive, or nobody knows.
  QCoro::Task<> createWithdrawalTicket(InviteRequests::Session session, QString account, WithdrawalRequest request);
  // After such a failure: a slow backend takes what nobody waits for any more.
  bool mayStillArrive(const QString &account) { return noteOf(account).read().has_value(); }

 private:
  UnansweredNote noteOf(const QString &account);

  TicketSyncApi m_tickets;
  Preferences &m_preferences;
};

// The typed amount in cents. A comma is a decimal mark, but in "1,000" it stands as in the sums that the page shows.
// None if it is no sum of at least a cent.
std::optional<qint64> parseWithdrawalAmount(const QString &text);

// What is wrong with it, for who has so much available.
QString withdrawalAmountError(const QString &text, qint64 available);

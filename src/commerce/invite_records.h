#pragma once

#include <memory>

#include "account_api.h"

// A code by which friends register.
struct InviteCode {
  QString code;
  qint64 createdAt = 0;  // Unix seconds
  static PlainFields fields();
  bool operator==(const InviteCode &) const;
};

// What invitations have brought. Sums are in cents.
struct InviteSummary {
  QList<InviteCode> codes;
  qint64 registeredUsers = 0;
  qint64 totalCommission = 0;
  qint64 pendingCommission = 0;
  qint64 commissionRate = 0;  // percent
  qint64 availableCommission = 0;
  static PlainFields fields();
  bool operator==(const InviteSummary &) const;
};

// One payout.
struct CommissionRecord {
  qint64 amount = 0;     // cents
  qint64 createdAt = 0;  // Unix seconds
  static PlainFields fields();
  bool operator==(const CommissionRecord &) const;
};

// Both throw XboardAuthException.
InviteSummary parseInviteSummary(const Json &reply);
QList<CommissionRecord> parseCommissionRecords(const Json &reply);

// The requests at the account API. They throw XboardAuthException, or whatever kept them from being answered.
class InviteRequests {
 public:
  using Session = std::shared_ptr<const SignedInSession>;

  explicit InviteRequests(XboardApiClient &api) : m_api(api) {}

  QCoro::Task<InviteSummary> fetchInviteSummary(Session session, Wanted stillWanted);
  QCoro::Task<QList<CommissionRecord>> fetchCommissionRecords(Session session, Wanted stillWanted);

  // These change something, and are sent once. What the backend refuses is a failure too.
  QCoro::Task<XboardApiClient::Sent> generateInviteCode(Session session);
  QCoro::Task<XboardApiClient::Sent> transferCommission(Session session, qint64 cents);

 private:
  QCoro::Task<XboardApiClient::Sent> sendOnce(HttpRequest request, QString interfaceName, QString fallback);

  XboardApiClient &m_api;
};

// What is sent to a friend: the operator's link with the code at its end. Throws FormatError if he has none.
QString buildInviteLink(const Json &remoteConfig, const QString &code);

// "1,234.50", as the user's language writes it.
QString formatCommission(qint64 cents);

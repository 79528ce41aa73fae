#pragma once

#include <QList>
#include <memory>

#include "json.h"
#include "waiting.h"

struct SignedInSession;
class XboardApiClient;

struct UserProfileSummary {
  QString email;
  qint64 balance = 0;  // cents
  std::optional<qint64> expiredAt;
  bool operator==(const UserProfileSummary &) const = default;
};

// An address from which somebody signed in, or tried to.
struct LoginIpRecord {
  std::optional<qint64> id;
  QString ip;
  qint64 ipVersion = 4;
  QString clientType;
  QString clientName;
  QString location;
  QString userAgent;
  std::optional<qint64> firstLoginAt;  // Unix seconds, of logins that succeeded
  std::optional<qint64> lastLoginAt;
  qint64 loginCount = 0;
  bool isBlocked = false;
  QString reason;
  bool operator==(const LoginIpRecord &) const = default;
};

struct LoginIpSummary {
  qint64 uniqueIpCount = 0;
  qint64 blockedIpCount = 0;
  qint64 totalLoginCount = 0;
  bool operator==(const LoginIpSummary &) const = default;
};

struct LoginIpRecords {
  QList<LoginIpRecord> records;
  LoginIpSummary summary;
  bool operator==(const LoginIpRecords &) const = default;
};

UserProfileSummary parseUserProfileSummary(const Json &reply);
LoginIpRecords parseLoginIpRecords(const Json &reply);

// What the account centre reads and changes. Each request throws XboardAuthException, or whatever kept it from being
// sent.
class AccountRequests {
 public:
  using Session = std::shared_ptr<const SignedInSession>;

  explicit AccountRequests(XboardApiClient &api) : m_api(api) {}

  QCoro::Task<UserProfileSummary> fetchUserInfo(Session session, Wanted stillWanted);
  QCoro::Task<LoginIpRecords> fetchLoginIpRecords(Session session, Wanted stillWanted);

  QCoro::Task<> changePassword(Session session, QString oldPassword, QString newPassword);
  // Keeps later logins from the address away; those who are in stay in.
  QCoro::Task<> blockLoginIp(Session session, QString ip, QString reason);
  QCoro::Task<> unblockLoginIp(Session session, QString ip);

 private:
  XboardApiClient &m_api;
};

#pragma once

#include "record.h"

struct AccountPlan {
  std::optional<qint64> id;
  std::optional<QString> name;
  std::optional<qint64> transferEnable;  // bytes
  static constexpr auto fields =
      std::tuple{Field{"id", &AccountPlan::id}.id().orDefault(), Field{"name", &AccountPlan::name}.orDefault(),
                 Field{"transferEnable", &AccountPlan::transferEnable}.key("transfer_enable").orDefault()};
  bool operator==(const AccountPlan &) const = default;
};

// The account's plan with its traffic in bytes and its times in Unix seconds. The JSON form is that of the offline
// cache.
struct AccountSubscription {
  QUrl endpoint;  // the address that answered
  std::optional<QUrl> subscribeUrl;
  qint64 upload = 0;
  qint64 download = 0;
  qint64 transferEnable = 0;
  std::optional<qint64> planId;
  std::optional<QString> token;
  std::optional<QString> email;
  std::optional<QString> uuid;
  std::optional<qint64> expiredAt;
  std::optional<qint64> deviceLimit;
  std::optional<qint64> speedLimit;
  std::optional<qint64> nextResetAt;
  std::optional<qint64> resetDay;  // days until the traffic begins anew
  std::optional<AccountPlan> plan;
  AnyJson extra;  // the whole reply
  static constexpr auto fields =
      std::tuple{Field{"endpoint", &AccountSubscription::endpoint},
                 Field{"subscribeUrl", &AccountSubscription::subscribeUrl}.key("subscribe_url").secret(),
                 Field{"upload", &AccountSubscription::upload}.key("u").orDefault(),
                 Field{"download", &AccountSubscription::download}.key("d").orDefault(),
                 Field{"transferEnable", &AccountSubscription::transferEnable}.key("transfer_enable").orDefault(),
                 Field{"planId", &AccountSubscription::planId}.key("plan_id").id().orDefault(),
                 Field{"token", &AccountSubscription::token}.secret().orDefault(),
                 Field{"email", &AccountSubscription::email}.orDefault(),
                 Field{"uuid", &AccountSubscription::uuid}.orDefault(),
                 Field{"expiredAt", &AccountSubscription::expiredAt}.key("expired_at").orDefault(),
                 Field{"deviceLimit", &AccountSubscription::deviceLimit}.key("device_limit").orDefault(),
                 Field{"speedLimit", &AccountSubscription::speedLimit}.key("speed_limit").orDefault(),
                 Field{"nextResetAt", &AccountSubscription::nextResetAt}.key("next_reset_at").orDefault(),
                 Field{"resetDay", &AccountSubscription::resetDay}.key("reset_day").orDefault(),
                 Field{"plan", &AccountSubscription::plan}.orDefault(),
                 Field{"extra", &AccountSubscription::extra}.secret().unwritten()};
  bool operator==(const AccountSubscription &) const = default;
};

struct SignedInSession {
  QUrl endpoint;     // the whole login address
  QString token;     // names the account to the gateway
  QString authData;  // the value of Authorization for the account API
  bool isAdmin = false;
  AccountSubscription subscription;
  bool secure = false;  // it came from the login that the device signs
  AnyJson extra;        // the whole reply to the login
  static constexpr auto fields = std::tuple{
      Field{"endpoint", &SignedInSession::endpoint},          Field{"token", &SignedInSession::token}.secret(),
      Field{"authData", &SignedInSession::authData}.secret(), Field{"isAdmin", &SignedInSession::isAdmin},
      Field{"subscription", &SignedInSession::subscription},  Field{"secure", &SignedInSession::secure},
      Field{"extra", &SignedInSession::extra}.secret()};
  bool operator==(const SignedInSession &) const = default;
};

// What a plain login answers; with the subscription it becomes a session.
struct LoginResult {
  QString token;
  QString authData;
  bool isAdmin = false;
  AnyJson data;  // the whole reply
  static constexpr auto fields =
      std::tuple{Field{"token", &LoginResult::token}.secret(), Field{"authData", &LoginResult::authData}.secret(),
                 Field{"isAdmin", &LoginResult::isAdmin}, Field{"data", &LoginResult::data}.secret()};
  bool operator==(const LoginResult &) const = default;
};

// How new accounts are made at present.
struct RegistrationConfig {
  QUrl endpoint;  // the address that answered
  bool emailVerify = false;
  bool inviteForce = false;
  bool registrationStopped = false;
  QStringList emailSuffixes;  // without the at-sign
  static constexpr auto fields = std::tuple{Field{"endpoint", &RegistrationConfig::endpoint},
                                            Field{"emailVerify", &RegistrationConfig::emailVerify},
                                            Field{"inviteForce", &RegistrationConfig::inviteForce},
                                            Field{"registrationStopped", &RegistrationConfig::registrationStopped},
                                            Field{"emailSuffixes", &RegistrationConfig::emailSuffixes}};
  bool operator==(const RegistrationConfig &) const = default;
};

// A node as the backend lists it. The JSON form is that of the offline cache.
struct ServerNode {
  std::optional<qint64> id;
  QString name;
  QString type;
  double rate = 1;  // how its traffic counts
  QStringList tags;
  bool online = false;
  AnyJson raw;  // the whole entry; what pages show of its state is read from here
  static constexpr auto fields =
      std::tuple{Field{"id", &ServerNode::id}.id().orDefault(), Field{"name", &ServerNode::name}.required(),
                 Field{"type", &ServerNode::type}.required(),   Field{"rate", &ServerNode::rate}.orDefault(),
                 Field{"tags", &ServerNode::tags}.orDefault(),  Field{"online", &ServerNode::online}.orDefault(),
                 Field{"raw", &ServerNode::raw}.unwritten()};
  bool operator==(const ServerNode &) const = default;
};

extern template PlainFields fieldsOf<AccountPlan>();
extern template PlainFields fieldsOf<AccountSubscription>();
extern template PlainFields fieldsOf<SignedInSession>();
extern template PlainFields fieldsOf<LoginResult>();
extern template PlainFields fieldsOf<RegistrationConfig>();
extern template PlainFields fieldsOf<ServerNode>();

#include "account.h"

PlainFields AccountPlan::fields() {
  static const auto list =
      plainFields(Field{"id", &AccountPlan::id}.id().orDefault(), Field{"name", &AccountPlan::name}.orDefault(),
                  Field{"transferEnable", &AccountPlan::transferEnable}.key("transfer_enable").orDefault());
  return list;
}

PlainFields AccountSubscription::fields() {
  static const auto list = plainFields(
      Field{"endpoint", &AccountSubscription::endpoint},
      Field{"subscribeUrl", &AccountSubscription::subscribeUrl}.key("subscribe_url").secret(),
      Field{"upload", &AccountSubscription::upload}.key("u").orDefault(),
      Field{"download", &AccountSubscription::download}.key("d").orDefault(),
      Field{"transferEnable", &AccountSubscription::transferEnable}.key("transfer_enable").orDefault(),
      Field{"planId", &AccountSubscription::planId}.key("plan_id").id().orDefault(),
      Field{"token", &AccountSubscription::token}.secret().orDefault(),
      Field{"email", &AccountSubscription::email}.orDefault(), Field{"uuid", &AccountSubscription::uuid}.orDefault(),
      Field{"expiredAt", &AccountSubscription::expiredAt}.key("expired_at").orDefault(),
      Field{"deviceLimit", &AccountSubscription::deviceLimit}.key("device_limit").orDefault(),
      Field{"speedLimit", &AccountSubscription::speedLimit}.key("speed_limit").orDefault(),
      Field{"nextResetAt", &AccountSubscription::nextResetAt}.key("next_reset_at").orDefault(),
      Field{"resetDay", &AccountSubscription::resetDay}.key("reset_day").orDefault(),
      Field{"plan", &AccountSubscription::plan}.orDefault(),
      Field{"extra", &AccountSubscription::extra}.secret().unwritten());
  return list;
}

PlainFields SignedInSession::fields() {
  static const auto list =
      plainFields(Field{"endpoint", &SignedInSession::endpoint}, Field{"token", &SignedInSession::token}.secret(),
                  Field{"authData", &SignedInSession::authData}.secret(), Field{"isAdmin", &SignedInSession::isAdmin},
                  Field{"subscription", &SignedInSession::subscription}, Field{"secure", &SignedInSession::secure},
                  Field{"extra", &SignedInSession::extra}.secret());
  return list;
}

PlainFields RegistrationConfig::fields() {
  static const auto list = plainFields(Field{"endpoint", &RegistrationConfig::endpoint},
                                       Field{"emailVerify", &RegistrationConfig::emailVerify},
                                       Field{"inviteForce", &RegistrationConfig::inviteForce},
                                       Field{"registrationStopped", &RegistrationConfig::registrationStopped},
                                       Field{"emailSuffixes", &RegistrationConfig::emailSuffixes});
  return list;
}

PlainFields ServerNode::fields() {
  static const auto list =
      plainFields(Field{"id", &ServerNode::id}.id().orDefault(), Field{"name", &ServerNode::name}.required(),
                  Field{"type", &ServerNode::type}.required(), Field{"rate", &ServerNode::rate}.orDefault(),
                  Field{"tags", &ServerNode::tags}.orDefault(), Field{"online", &ServerNode::online}.orDefault(),
                  Field{"raw", &ServerNode::raw}.unwritten());
  return list;
}

bool AccountPlan::operator==(const AccountPlan &) const = default;
bool AccountSubscription::operator==(const AccountSubscription &) const = default;
bool SignedInSession::operator==(const SignedInSession &) const = default;
bool RegistrationConfig::operator==(const RegistrationConfig &) const = default;
bool ServerNode::operator==(const ServerNode &) const = default;

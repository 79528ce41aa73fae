#include "app_controller.h"

#include "account_keys.h"

QString sessionSnapshotKey(const SignedInSession &session) {
  const Json identity{session.endpoint, session.authData, session.token, session.secure};
  return sha256Hex(QString::fromUtf8(dumpJson(identity)));
}

Wanted whileSameAccount(Wanted exists, const LiveState &state) {
  const auto &key = state.ruleAccountKeyProvider;
  return [exists = std::move(exists), &key, account = key.read()] { return exists() && key.read() == account; };
}

static std::optional<QString> rulesKeyOf(const SignedInSession &session, const AccountNames &names) {
  if (const auto key = validAccountRulesKey(names.rulesKey)) return key;
  if (const auto key = hashAccountRulesKey(session.subscription.email.value_or(QString()))) return key;
  return hashAccountRulesKey(names.loginName);
}

int AppController::publishSession(SignedInSession session, const AccountNames &names) {
  emit sessionEnding();
  const auto previous = m_state.sessionProvider.read();
  if (!previous || sessionSnapshotKey(*previous) != sessionSnapshotKey(session)) emit accountEnding();
  const std::optional<QString> rulesKey = rulesKeyOf(session, names);
  return replaceSession(std::make_shared<const SignedInSession>(std::move(session)), rulesKey);
}

void AppController::clearSession() {
  emit sessionEnding();
  emit accountEnding();
  replaceSession(nullptr, {});
}

int AppController::replaceSession(std::shared_ptr<const SignedInSession> session, std::optional<QString> rulesKey) {
  const int generation = m_state.sessionGenerationProvider.read() + 1;
  changeTogether([&] {
    m_state.accountSubscriptionProvider.set(session ? std::optional(session->subscription) : std::nullopt);
    m_state.ruleAccountKeyProvider.set(rulesKey);
    m_state.sessionProvider.set(session);
    m_state.sessionGenerationProvider.set(generation);
  });
  return generation;
}

void AppController::publishSubscription(const std::shared_ptr<const SignedInSession> &session,
                                        AccountSubscription subscription) {
  if (session == m_state.sessionProvider.read()) m_state.accountSubscriptionProvider.set(std::move(subscription));
}

void AppController::setOfflineMode(bool offline) {
  // Before the change: whoever loads anew because of it would otherwise join a load that is about to fail.
  if (offline && !m_state.offlineModeProvider.read()) {
    emit sessionEnding();
    emit accountEnding();
  }
  m_state.offlineModeProvider.set(offline);
}

void AppController::takeRejection(const QString &authData) {
  const auto session = m_state.sessionProvider.read();
  if (session && session->authData == authData && !m_state.offlineModeProvider.read()) emit sessionRejected();
}

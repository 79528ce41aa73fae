#pragma once

#include "json.h"

struct AccountSubscription;
struct AppState;
struct SignedInSession;

// What support sees of the user beside the conversation.
struct SupportProfile {
  QString ownerKey;  // whose conversation it is; never leaves the program
  std::optional<QString> email;
  std::optional<QString> summary;  // which the chat posts once, after the user's first message
  Json data = Json::object();      // in the order in which it is shown
  bool operator==(const SupportProfile &) const;
};

SupportProfile currentSupportProfile(const AppState &state);

// For a guest there is no session.
SupportProfile buildSupportSummary(const SignedInSession *session, const QString &version, bool isOffline);
// In Chinese, the language of those who answer.
QString buildSupportSummaryText(const AccountSubscription &subscription, const QString &version);

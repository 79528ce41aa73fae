#pragma once

#include "clock.h"
#include "provider.h"
#include "records/account.h"
#include "waiting.h"

class Preferences;

// What the program needs to go on without the backend: the account as the backend last confirmed it, and its nodes.
struct OfflineCache {
  QDateTime verifiedAt;
  bool isAdmin = false;
  bool secure = false;
  QString rulesKey;  // binds the user's rules to the account
  AccountSubscription subscription;
  QList<ServerNode> nodes;

  // For 72 hours, but not after the plan's end.
  bool isUsable(std::chrono::system_clock::time_point now) const;
  bool isPlanOver(std::chrono::system_clock::time_point now) const;
};

SignedInSession offlineSessionFromCache(const OfflineCache &cache);
bool isOfflineSession(const SignedInSession &session);

class OfflineCacheStore {
 public:
  OfflineCacheStore(Preferences &preferences, Clock now) : m_preferences(preferences), m_now(std::move(now)) {}

  Provider<bool> availableProvider;  // what is kept suffices

  // None if there is none, if it can't be read, or if it is no longer usable.
  std::optional<OfflineCache> readUsable() const;
  // Confirmed now. While no nodes are known, those that are kept for the account stay.
  QCoro::Task<> write(SignedInSession session, QString rulesKey, std::optional<QList<ServerNode>> nodes);
  // Nobody gets in by it any more, nor does the next start.
  QCoro::Task<> remove();
  // For who stays after all.
  QCoro::Task<> bringBack(OfflineCache removed, bool isInUse);

  bool isPlanOver() const;  // which is why it is no longer usable

 private:
  std::optional<OfflineCache> read() const;

  Preferences &m_preferences;
  const Clock m_now;
};

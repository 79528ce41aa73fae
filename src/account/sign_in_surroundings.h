#pragma once

#include "records/account.h"
#include "records/profiles.h"
#include "waiting.h"

// What the sign-in needs of others.
struct SignInSurroundings {
  // Ends the connection, gives the computer its network settings back and leaves them alone; throws if it can't. The
  // program goes on after a sign-out, so the second lifts that again.
  std::function<QCoro::Task<>()> restoreNetwork = []() -> QCoro::Task<> { co_return; };
  std::function<void()> resumeNetwork = [] {};
  std::function<void()> endConnection = [] {};    // and nothing else
  std::function<void()> confirmNewLogin = [] {};  // asks, and leads to the login page

  // The account's subscription as the current profile; see ProfilesActionController.
  std::function<QCoro::Task<std::optional<Profile>>(bool force)> syncSubscriptionProfile =
      [](bool) -> QCoro::Task<std::optional<Profile>> { co_return std::nullopt; };
  std::function<bool()> isProfileSyncDeferred = [] { return false; };
  std::function<QStringList()> accountSources = [] { return QStringList(); };
  std::function<QCoro::Task<>(QString url)> removeProfilesWithUrl = [](QString) -> QCoro::Task<> { co_return; };

  // Loads the backend's list of nodes anew, and tells whether it came.
  std::function<QCoro::Task<bool>()> loadNodes = []() -> QCoro::Task<bool> { co_return true; };
  // As it came last; none before the first time. The other takes one that was kept, for offline mode.
  std::function<std::optional<QList<ServerNode>>()> knownNodes = []() -> std::optional<QList<ServerNode>> {
    return {};
  };
  std::function<void(QList<ServerNode>)> useKeptNodes = [](QList<ServerNode>) {};

  // Offline the account goes on with the profile that is there, unless it belongs to another one.
  std::function<QCoro::Task<bool>(QString accountKey)> isCurrentProfileOf = [](QString) -> QCoro::Task<bool> {
    co_return true;
  };
  // The user may have another one, with which the account's plan has nothing to do.
  std::function<bool()> isCurrentProfileOfPlan = [] { return true; };
  std::function<QCoro::Task<>()> applyProfile = []() -> QCoro::Task<> { co_return; };

  // Each account finds its mode and its nodes again: begun when its session is published, finished once its profile is
  // there, or none is to be had.
  std::function<void(bool allowAutoConnect)> beginLoginRouting = [](bool) {};
  std::function<QCoro::Task<>(std::optional<Profile>)> finishLoginRouting =
      [](std::optional<Profile>) -> QCoro::Task<> { co_return; };
  // Before a sign-out: keeps them for the next time.
  std::function<QCoro::Task<>()> leaveLoginRouting = []() -> QCoro::Task<> { co_return; };
};

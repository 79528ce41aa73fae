#pragma once

#include "records/profiles.h"
#include "waiting.h"

// What the core's controllers need of folders that stand below them.
struct CoreSurroundings {
  // Not while the user signs out: the connection would outlive his account's profile.
  std::function<bool()> mayConnect = [] { return true; };
  std::function<void(const QString &text)> showToast = [](const QString &) {};
  // The same for what the user has to learn, though he may not look at the window now.
  std::function<void(const QString &text)> tellUser = [](const QString &) {};
  std::function<void(const QString &text)> showLogLine = showToast;  // they may come in crowds

  // For a profile whose file is missing; gives the profile as it is now.
  std::function<QCoro::Task<Profile>(Profile profile)> downloadSubscription =
      [](Profile profile) -> QCoro::Task<Profile> { co_return profile; };
  // Before a connection: brings in the account's profile if there is none. False if no traffic would come through by
  // it; the user is told why.
  std::function<QCoro::Task<bool>()> findProfile = []() -> QCoro::Task<bool> { co_return true; };
  // Before the port opens: false if the traffic would find no node. The user then sees where to choose one.
  std::function<QCoro::Task<bool>()> findNode = []() -> QCoro::Task<bool> { co_return true; };
  // False if the core has to be restarted before it can carry TUN.
  std::function<QCoro::Task<bool>(bool tunRequested, Wanted isCurrent)> authorizeTun =
      [](bool, Wanted) -> QCoro::Task<bool> { co_return true; };
  std::function<QCoro::Task<>()> repairSystemProxy = []() -> QCoro::Task<> { co_return; };
  // After the end of a connection: ends once the Mac's traffic needs its port no longer, or the user has refused the
  // password for that.
  std::function<QCoro::Task<>()> systemProxySettled = []() -> QCoro::Task<> { co_return; };
  // Gives the code of what is wrong with the network: "W-NODE-05" if nothing comes through the node.
  std::function<QCoro::Task<QString>()> diagnoseNetwork = []() -> QCoro::Task<QString> { co_return QString(); };
  // The figures that the user sees no longer hold.
  std::function<void()> testLatency = [] {};
};

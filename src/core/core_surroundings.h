#pragma once

#include "records/profiles.h"
#include "waiting.h"

// What the core's controllers need of folders that stand below them.
struct CoreSurroundings {
  std::function<void(const QString &text)> showToast = [](const QString &) {};

  // For a profile whose file is missing; gives the profile as it is now.
  std::function<QCoro::Task<Profile>(Profile profile)> downloadSubscription =
      [](Profile profile) -> QCoro::Task<Profile> { co_return profile; };
  // False if the core has to be restarted before it can carry TUN.
  std::function<QCoro::Task<bool>(bool tunRequested, Wanted isCurrent)> authorizeTun =
      [](bool, Wanted) -> QCoro::Task<bool> { co_return true; };
  std::function<QCoro::Task<>()> repairSystemProxy = []() -> QCoro::Task<> { co_return; };
};

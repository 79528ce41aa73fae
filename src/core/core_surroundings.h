#pragma once

#include <QString>
#include <functional>

// What the core's controllers need of folders that stand below them.
struct CoreSurroundings {
  std::function<void(const QString &text)> showToast = [](const QString &) {};
  std::function<void()> scheduleGroupsUpdate = [] {};
};

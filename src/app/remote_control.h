#pragma once

#include <functional>

#include "records/core_settings.h"

// What the tray menu and the hot keys ask of the program, which may have no window on the screen.
struct RemoteControl {
  std::function<void()> showWindow;
  std::function<void()> toggleWindow;
  std::function<void()> toggleConnection;
  std::function<void(Mode mode)> switchMode;
  std::function<Mode()> wantedMode;  // the one that was asked for last
  std::function<void(const QString &group, const QString &proxy)> selectProxy;
  std::function<bool(const QString &group)> isChoiceRefused;  // by the core, which uses another member there
  std::function<void()> exit;
};

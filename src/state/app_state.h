#pragma once

#include "selectors.h"

// All that the program knows, each value under one name: `state.appSettingProvider`, `state.isStartProvider`. `app`
// makes it once the configuration is loaded, and hands it to whoever needs it.
struct AppState : SettingsState, LiveState, Selectors {
  AppState();  // when nothing is stored yet
  explicit AppState(const Config &config, const SystemFacts &facts = {});
  ~AppState();
};

#include "live_state.h"

LiveState::LiveState(const SystemFacts &facts)
    : systemBrightnessProvider(facts.brightness),
      versionProvider(facts.osVersion),
      accentColorProvider(facts.accentColor) {}

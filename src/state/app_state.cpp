#include "app_state.h"

AppState::AppState() : LiveState(SystemFacts()), Selectors(*this, *this) {}

AppState::AppState(const Config &config, const SystemFacts &facts)
    : SettingsState(config), LiveState(facts), Selectors(*this, *this) {}

AppState::~AppState() = default;

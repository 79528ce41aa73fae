#include "settings_controllers.h"

#include "appearance_controller.h"

SettingsControllers::SettingsControllers(AppState &state, Dialogs &dialogs)
    : m_appearance(std::make_unique<AppearanceController>(state, dialogs)) {}

SettingsControllers::~SettingsControllers() = default;

#include "settings_controllers.h"

SettingsControllers::SettingsControllers() = default;
SettingsControllers::~SettingsControllers() = default;

#include "update_controllers.h"

UpdateControllers::UpdateControllers() = default;
UpdateControllers::~UpdateControllers() = default;

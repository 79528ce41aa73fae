#include "support_controllers.h"

SupportControllers::SupportControllers() = default;
SupportControllers::~SupportControllers() = default;

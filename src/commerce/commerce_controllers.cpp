#include "commerce_controllers.h"

CommerceControllers::CommerceControllers() = default;
CommerceControllers::~CommerceControllers() = default;

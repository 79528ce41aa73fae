#include "store_controllers.h"

StoreControllers::StoreControllers() = default;
StoreControllers::~StoreControllers() = default;

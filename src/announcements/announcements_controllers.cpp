#include "announcements_controllers.h"

AnnouncementsControllers::AnnouncementsControllers() = default;
AnnouncementsControllers::~AnnouncementsControllers() = default;

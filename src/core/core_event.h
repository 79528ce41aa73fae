#pragma once

#include "json.h"

enum class CoreEventType { log, delay, request, loaded, crash, geoUpdate };

// What the core tells on its own.
struct CoreEvent {
  CoreEventType type = CoreEventType::log;
  Json data;
};

// Reads {"type": …, "data": …}. Throws FormatError for an unknown type.
CoreEvent coreEventFromJson(Json json);

#include "core_event.h"

#include "enum_text.h"

CoreEvent coreEventFromJson(Json json) {
  const auto type = json.find("type");
  if (type == json.end() || type->is_null())
    throw FormatError("A value must be provided. Supported values: " + enumNames<CoreEventType>().allTexts());
  CoreEvent event{enumFromText<CoreEventType>(jsonToText(*type)), nullptr};
  if (const auto data = json.find("data"); data != json.end()) event.data = std::move(*data);
  return event;
}

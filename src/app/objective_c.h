#pragma once

#include <objc/message.h>
#include <objc/runtime.h>

// Sends a message to one of the Mac's own objects.
template <class Result, class... Arguments>
Result send(id object, const char *message, Arguments... arguments) {
  return reinterpret_cast<Result (*)(id, SEL, Arguments...)>(objc_msgSend)(object, sel_registerName(message),
                                                                           arguments...);
}

#pragma once

#include <cstdint>

// As much of the system as mac_hot_keys.cpp calls.

using OSStatus = std::int32_t;
using EventRef = struct Event *;
using EventHandlerRef = struct EventHandler *;
using EventHandlerCallRef = struct EventHandlerCall *;
using EventHotKeyRef = struct EventHotKey *;
using EventTargetRef = struct EventTarget *;

struct EventHotKeyID {
  std::uint32_t signature, id;
};
struct EventTypeSpec {
  std::uint32_t eventClass, eventKind;
};

constexpr OSStatus noErr = 0, eventNotHandledErr = -9874;
constexpr std::uint32_t kEventClassKeyboard = 'keyb', kEventHotKeyPressed = 5;
constexpr std::uint32_t kEventParamDirectObject = '----', typeEventHotKeyID = 'hkid';

EventTargetRef GetApplicationEventTarget();
OSStatus InstallEventHandler(EventTargetRef target, OSStatus (*handler)(EventHandlerCallRef, EventRef, void *),
                             unsigned long count, const EventTypeSpec *types, void *context, EventHandlerRef *added);
OSStatus RemoveEventHandler(EventHandlerRef handler);
OSStatus RegisterEventHotKey(std::uint32_t code, std::uint32_t modifiers, EventHotKeyID id, EventTargetRef target,
                             std::uint32_t options, EventHotKeyRef *registered);
OSStatus UnregisterEventHotKey(EventHotKeyRef key);
OSStatus GetEventParameter(EventRef event, std::uint32_t name, std::uint32_t type, std::uint32_t *actualType,
                           unsigned long size, unsigned long *actualSize, void *value);

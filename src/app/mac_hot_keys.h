#pragma once

#include "hot_keys.h"

enum class KeyboardModifier;

std::unique_ptr<SystemHotKeys> macHotKeys();

// Stored keys are named as on the USB. A Mac has numbers of its own for them; none for a key that can't be a hot key.
std::optional<quint32> macKeyCode(qint64 usbKey);
quint32 macModifiers(const OrderedSet<KeyboardModifier> &modifiers);

#pragma once

#include <QGuiApplication>
#include <QPalette>

#include "records/view_states.h"

// Whether the system shows its windows light or dark.
inline Brightness systemBrightness() {
  const QPalette palette = QGuiApplication::palette();
  const bool dark = palette.color(QPalette::Window).lightness() < palette.color(QPalette::WindowText).lightness();
  return dark ? Brightness::dark : Brightness::light;
}

#pragma once

#include <QRgb>

#include "enums.h"

// The colours of the program's surfaces and controls by their role, all derived from one seed colour.
struct ColorScheme {
  QRgb primary, onPrimary, primaryContainer, onPrimaryContainer;
  QRgb secondary, onSecondary, secondaryContainer, onSecondaryContainer;
  QRgb tertiary, onTertiary, tertiaryContainer, onTertiaryContainer;
  QRgb error, onError, errorContainer, onErrorContainer;
  QRgb surface, surfaceContainerLowest, surfaceContainerLow, surfaceContainer, surfaceContainerHigh,
      surfaceContainerHighest;
  QRgb onSurface, onSurfaceVariant, outline, outlineVariant;

  bool operator==(const ColorScheme &) const = default;
};

ColorScheme colorSchemeOf(QRgb seed, SchemeVariant variant, bool dark);

// The same for screens that switch black pixels off: containers are black, the surface behind them nearly.
ColorScheme withPureBlack(ColorScheme scheme);

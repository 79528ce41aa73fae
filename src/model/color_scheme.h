#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <QRgb>

// What QML reads too, as ColorSchemes.SchemeVariant.
namespace ColorSchemes {
Q_NAMESPACE
QML_ELEMENT
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class SchemeVariant {
  tonalSpot,
  fidelity,
  monochrome,
  neutral,
  vibrant,
  expressive,
  content,
  rainbow,
  fruitSalad
};
Q_ENUM_NS(SchemeVariant)

}  // namespace ColorSchemes
using ColorSchemes::SchemeVariant;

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

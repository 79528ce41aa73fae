#include "mac_accent_color.h"

#ifdef Q_OS_MACOS
#include <QColor>

#include "objective_c.h"

// Qt's palette knows the colour of selected text alone, which is paler.
std::optional<QRgb> macAccentColor() {
  const id standard = send<id>("NSColorSpace", "sRGBColorSpace");
  const id color = send<id>(send<id>("NSColor", "controlAccentColor"), "colorUsingColorSpace:", standard);
  if (!color) return {};
  double red = 0, green = 0, blue = 0, alpha = 0;
  send<void>(color, "getRed:green:blue:alpha:", &red, &green, &blue, &alpha);
  return QColor::fromRgbF(red, green, blue).rgb();
}
#else
std::optional<QRgb> macAccentColor() { return {}; }
#endif

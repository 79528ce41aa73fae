#pragma once

#include "color_scheme.h"
#include "record.h"

// What QML reads too, as Settings.ThemeMode.
namespace Settings {
Q_NAMESPACE
QML_ELEMENT
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class ThemeMode { system, light, dark };
Q_ENUM_NS(ThemeMode)

}  // namespace Settings
using Settings::ThemeMode;

struct TextScale {
  bool enable = false;
  double scale = 1;
  static PlainFields fields();
  bool operator==(const TextScale &) const;
};

// Colours are 0xAARRGGBB.
struct ThemeProps {
  std::optional<quint32> primaryColor;
  QList<quint32> primaryColors{0xFF795548, 0xFFD8C0C3, 0xFFFFFF00, 0xFFBBC9CC, 0xFFABD397, 0xFF08749F, 0xFF665390};
  ThemeMode themeMode = ThemeMode::light;
  SchemeVariant schemeVariant = SchemeVariant::content;
  bool pureBlack = false;
  TextScale textScale;
  static PlainFields fields();
  bool operator==(const ThemeProps &) const;
};

#include "theme_settings.h"

PlainFields TextScale::fields() {
  static const auto list = plainFields(Field{"enable", &TextScale::enable}, Field{"scale", &TextScale::scale});
  return list;
}

PlainFields ThemeProps::fields() {
  static const auto list =
      plainFields(Field{"primaryColor", &ThemeProps::primaryColor}.noneIfAbsent(),
                  Field{"primaryColors", &ThemeProps::primaryColors}, Field{"themeMode", &ThemeProps::themeMode},
                  Field{"schemeVariant", &ThemeProps::schemeVariant}, Field{"pureBlack", &ThemeProps::pureBlack},
                  Field{"textScale", &ThemeProps::textScale});
  return list;
}

bool TextScale::operator==(const TextScale &) const = default;
bool ThemeProps::operator==(const ThemeProps &) const = default;

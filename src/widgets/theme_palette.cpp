#include "theme_palette.h"

#include <array>
#include <bit>

namespace {

QRgb mixed(QRgb from, QRgb to, double share) {
  const auto channel = [=](int (*of)(QRgb)) { return qRound(of(from) + (of(to) - of(from)) * share); };
  return qRgba(channel(qRed), channel(qGreen), channel(qBlue), channel(qAlpha));
}

QRgb withOpacity(QRgb color, double opacity) { return (color & RGB_MASK) | QRgb(qRound(255 * opacity)) << 24; }

}  // namespace

ThemePalette themePaletteOf(QRgb seed, SchemeVariant variant, bool dark, bool pureBlack) {
  ColorScheme scheme = colorSchemeOf(seed, variant, dark);
  const bool black = dark && pureBlack;
  if (black) scheme = withPureBlack(scheme);
  const auto accent = [=](QRgb color) { return dark ? mixed(color, 0xffffffff, 0.3) : color; };

  ThemePalette palette{scheme};
  palette.page = mixed(scheme.surface, scheme.primary, dark ? 0.055 : 0.035);
  palette.panel = black ? scheme.surfaceContainer : scheme.surfaceContainerLowest;
  palette.tile = scheme.surfaceContainerLow;
  palette.overlay = dark ? scheme.surfaceContainer : scheme.surfaceContainerLowest;
  palette.overlayTile = dark ? scheme.surfaceContainerHigh : scheme.surfaceContainerLow;
  palette.line = withOpacity(scheme.outlineVariant, 0.82);
  palette.overlayLine = dark ? palette.line : withOpacity(scheme.outlineVariant, 0);
  palette.good = dark ? 0xff46e39c : 0xff15bf70;
  palette.waiting = dark ? 0xffffc260 : 0xffe58b00;
  palette.information = 0xff3b82f6;
  palette.blue = accent(0xff2f80ed);
  palette.orange = accent(0xffff8a1f);
  palette.green = accent(0xff16b86a);
  palette.violet = accent(0xff8057f5);
  palette.azure = accent(0xff1e88f7);
  palette.cyan = accent(0xff13a9e8);
  if (black) {
    palette.page = palette.surface = 0xff000000;
    // Filled cards stand on the black.
    palette.surfaceContainer = scheme.surfaceContainerLow;
  }
  return palette;
}

ThemePalette blended(const ThemePalette &from, const ThemePalette &to, double progress) {
  using Colors = std::array<QRgb, sizeof(ThemePalette) / sizeof(QRgb)>;
  auto colors = std::bit_cast<Colors>(from);
  const auto wanted = std::bit_cast<Colors>(to);
  for (size_t i = 0; i < colors.size(); ++i) colors[i] = mixed(colors[i], wanted[i], progress);
  return std::bit_cast<ThemePalette>(colors);
}

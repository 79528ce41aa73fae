#pragma once

#include "color_scheme.h"

// The scheme's colours with those that pages are made of: surfaces, lines, and colours with a meaning.
struct ThemePalette : ColorScheme {
  // Behind the panels of a page; panels and side bar; rows and boxes in panels; what floats above the page, and rows in
  // it.
  QRgb page, panel, tile, overlay, overlayTile;
  // Borders and dividers, and the border of what floats, which only a dark theme needs.
  QRgb line, overlayLine;
  QRgb good, waiting, information;
  // These only tell things apart.
  QRgb blue, orange, green, violet, azure, cyan;
};

ThemePalette themePaletteOf(QRgb seed, SchemeVariant variant, bool dark, bool pureBlack);

// The colours on the way from one palette to another.
ThemePalette blended(const ThemePalette &from, const ThemePalette &to, double progress);

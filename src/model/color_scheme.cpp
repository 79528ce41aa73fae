#include "color_scheme.h"

#include <QColor>
#include <QtMath>
#include <algorithm>

#include "color_temperature.h"
#include "tone_palette.h"

namespace {

struct Palettes {
  TonePalette primary, secondary, tertiary, neutral, neutralVariant;
};

// Turns of the hue that depend on the seed's hue: the last row that begins at or below it counts.
struct Turn {
  double fromHue, secondary, tertiary;
};
constexpr Turn vibrantTurns[]{{0, 18, 35},   {41, 15, 30},  {61, 10, 20},  {101, 12, 25},
                              {131, 15, 30}, {181, 18, 35}, {251, 15, 30}, {301, 12, 25}};
constexpr Turn expressiveTurns[]{{0, 45, 120},  {21, 95, 120}, {51, 45, 20},  {121, 20, 45},
                                 {151, 45, 20}, {191, 90, 15}, {271, 45, 20}, {321, 45, 120}};

template <size_t size>
const Turn &turnFor(double hue, const Turn (&turns)[size]) {
  return *std::prev(std::ranges::upper_bound(turns, hue, {}, &Turn::fromHue));
}

TonePalette palette(double hue, double chroma) { return {.hue = std::fmod(hue + 360, 360), .chroma = chroma}; }

Palettes palettesOf(QRgb seedColor, SchemeVariant variant) {
  const auto seed = PerceivedColor::of(seedColor);
  const auto [h, c, t] = seed;
  switch (variant) {
    case SchemeVariant::tonalSpot:
      return {palette(h, 36), palette(h, 16), palette(h + 60, 24), palette(h, 6), palette(h, 8)};
    case SchemeVariant::neutral:
      return {palette(h, 12), palette(h, 8), palette(h, 16), palette(h, 2), palette(h, 2)};
    case SchemeVariant::monochrome:
      return {};
    case SchemeVariant::rainbow:
      return {palette(h, 48), palette(h, 16), palette(h + 60, 24), {}, {}};
    case SchemeVariant::fruitSalad:
      return {palette(h - 50, 48), palette(h - 50, 36), palette(h, 36), palette(h, 10), palette(h, 16)};
    case SchemeVariant::vibrant: {
      const Turn &turn = turnFor(h, vibrantTurns);
      return {palette(h, 200), palette(h + turn.secondary, 24), palette(h + turn.tertiary, 32), palette(h, 10),
              palette(h, 12)};
    }
    case SchemeVariant::expressive: {
      const Turn &turn = turnFor(h, expressiveTurns);
      return {palette(h + 240, 40), palette(h + turn.secondary, 24), palette(h + turn.tertiary, 32), palette(h + 15, 8),
              palette(h + 15, 12)};
    }
    case SchemeVariant::content:
    case SchemeVariant::fidelity: {
      const auto third = pleasant(variant == SchemeVariant::content ? neighbourOf(seed) : complementOf(seed));
      return {palette(h, c), palette(h, std::max(c - 32, c / 2)), palette(third.hue, third.chroma), palette(h, c / 8),
              palette(h, c / 8 + 4)};
    }
  }
  return {};
}

// The tones of an accent, of its container and of the text on both.
struct AccentTones {
  double accent, onAccent, container, onContainer;
};

struct SchemeTones {
  AccentTones primary, secondary, tertiary, error;
};

constexpr AccentTones lightAccent{40, 100, 90, 30};
constexpr AccentTones darkAccent{80, 20, 30, 90};

constexpr SchemeTones usualTones(bool dark) {
  const AccentTones &tones = dark ? darkAccent : lightAccent;
  return {tones, tones, tones, tones};
}

constexpr SchemeTones monochromeTones(bool dark) {
  if (dark) return {{100, 10, 85, 0}, {80, 10, 30, 90}, {90, 10, 60, 0}, darkAccent};
  return {{0, 90, 25, 100}, {40, 100, 85, 10}, {25, 90, 49, 100}, {40, 100, 90, 10}};
}

constexpr double readableContrast = 4.5;

// The tone of a text on a background: light on dark ones, if that is readable.
double textTone(double background) {
  const double luminance = luminanceOfTone(background) + 5;
  const double lighter = toneOfLuminance(luminance * readableContrast - 5) + 0.4;
  const double darker = toneOfLuminance(std::max(0.0, luminance / readableContrast - 5)) - 0.4;
  const double light = lighter <= 100 ? lighter : 100;
  const double dark = std::max(darker, 0.0);
  const double lightContrast = contrastOfTones(light, background), darkContrast = contrastOfTones(dark, background);
  if (qRound(background) < 60) return lightContrast >= readableContrast || lightContrast >= darkContrast ? light : dark;
  return darkContrast >= readableContrast || darkContrast >= lightContrast ? dark : light;
}

// Tones around a container that shows the seed's own colour. Those in the fifties suit neither light nor dark text.
AccentTones tonesAround(double container, bool dark) {
  const double toSurface = dark ? 1 : -1;
  double accent = dark ? 80 : 40;
  double text = textTone(container);
  if ((accent - container) * toSurface < 10) accent = std::clamp(container + 10 * toSurface, 0.0, 100.0);
  if ((accent - container) * toSurface < 10) container = std::clamp(accent - 10 * toSurface, 0.0, 100.0);
  if (container >= 50 && container < 60) {
    container = dark ? 60 : 49;
    accent = dark ? std::max(accent, 70.0) : std::min(accent, 39.0);
  } else if (accent >= 50 && accent < 60) {
    accent = dark ? 60 : 49;
  }
  if (contrastOfTones(text, container) < readableContrast) text = textTone(container);
  return {accent, 0, container, text};
}

// The tone nearest to the usual one at which the palette's chroma can be shown.
double toneForChroma(const TonePalette &palette, bool dark) {
  const auto chromaAt = [&](double tone) { return PerceivedColor::of(palette.color(tone)).chroma; };
  double tone = dark ? 30 : 90;
  double most = chromaAt(tone);
  double chroma = most;
  while (chroma < palette.chroma) {
    tone += dark ? 1 : -1;
    const double next = chromaAt(tone);
    if (next < most || std::abs(next - palette.chroma) < 0.4) break;
    most = std::max(most, next);
    chroma = most;
  }
  return tone;
}

SchemeTones tonesOfSeed(const PerceivedColor &seed, const Palettes &palettes, bool dark) {
  const PerceivedColor third{palettes.tertiary.hue, palettes.tertiary.chroma, seed.tone};
  SchemeTones tones = usualTones(dark);
  tones.primary = tonesAround(seed.tone, dark);
  tones.secondary = tonesAround(toneForChroma(palettes.secondary, dark), dark);
  tones.tertiary = tonesAround(pleasant(third).tone, dark);
  for (AccentTones *accent : {&tones.primary, &tones.secondary, &tones.tertiary}) accent->onAccent = dark ? 20 : 100;
  return tones;
}

}  // namespace

ColorScheme colorSchemeOf(QRgb seed, SchemeVariant variant, bool dark) {
  const Palettes of = palettesOf(seed, variant);
  const TonePalette error{25, 84};
  const bool showsSeed = variant == SchemeVariant::content || variant == SchemeVariant::fidelity;
  const SchemeTones tones = variant == SchemeVariant::monochrome ? monochromeTones(dark)
                            : showsSeed                          ? tonesOfSeed(PerceivedColor::of(seed), of, dark)
                                                                 : usualTones(dark);
  const auto neutral = [&](double light, double night) { return of.neutral.color(dark ? night : light); };
  const auto variantTone = [&](double light, double night) { return of.neutralVariant.color(dark ? night : light); };
  return {
      .primary = of.primary.color(tones.primary.accent),
      .onPrimary = of.primary.color(tones.primary.onAccent),
      .primaryContainer = of.primary.color(tones.primary.container),
      .onPrimaryContainer = of.primary.color(tones.primary.onContainer),
      .secondary = of.secondary.color(tones.secondary.accent),
      .onSecondary = of.secondary.color(tones.secondary.onAccent),
      .secondaryContainer = of.secondary.color(tones.secondary.container),
      .onSecondaryContainer = of.secondary.color(tones.secondary.onContainer),
      .tertiary = of.tertiary.color(tones.tertiary.accent),
      .onTertiary = of.tertiary.color(tones.tertiary.onAccent),
      .tertiaryContainer = of.tertiary.color(tones.tertiary.container),
      .onTertiaryContainer = of.tertiary.color(tones.tertiary.onContainer),
      .error = error.color(tones.error.accent),
      .onError = error.color(tones.error.onAccent),
      .errorContainer = error.color(tones.error.container),
      .onErrorContainer = error.color(tones.error.onContainer),
      .surface = neutral(98, 6),
      .surfaceContainerLowest = neutral(100, 4),
      .surfaceContainerLow = neutral(96, 10),
      .surfaceContainer = neutral(94, 12),
      .surfaceContainerHigh = neutral(92, 17),
      .surfaceContainerHighest = neutral(90, 22),
      .onSurface = neutral(10, 90),
      .onSurfaceVariant = variantTone(30, 80),
      .outline = variantTone(50, 60),
      .outlineVariant = variantTone(80, 30),
  };
}

ColorScheme withPureBlack(ColorScheme scheme) {
  const QColor container(scheme.surfaceContainer);
  const float lightness = std::max(0.0f, container.lightnessF() - 0.05f);
  scheme.surface = QColor::fromHslF(std::max(0.0f, container.hslHueF()), container.hslSaturationF(), lightness).rgb();
  scheme.surfaceContainer = qRgb(0, 0, 0);
  return scheme;
}

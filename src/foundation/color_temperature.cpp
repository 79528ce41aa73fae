/*
 * Picks colours that go with a given one by searching a circle of 360 hues at its chroma and tone.
 * Each hue is rendered to a displayable colour and given one number for its warmth, and the search
 * goes by that number instead of by angle. Results come from the circle, so they are measured from
 * what is really displayed. The last function stands apart and changes only the tone.
 */
#include "color_temperature.h"

#include <QtMath>
#include <algorithm>

namespace {

double warmthOf(QRgb color) {
  const auto [x, y, z] = measured(color);
  const double lightness = toneOfLuminance(y);
  const double a = 500.0 / 116 * (toneOfLuminance(x / 0.95047) - lightness);
  const double b = 200.0 / 116 * (lightness - toneOfLuminance(z / 1.08883));
  // Warmth grows with chroma and is highest at a hue of 50 degrees; at 230 the cosine is -1, and a
  // pure grey gives 0.
  return std::pow(std::hypot(a, b), 1.07) * std::cos(std::atan2(b, a) - qDegreesToRadians(50.0));
}

// The colours of one chroma and tone, a degree of hue apart.
struct ColorCircle {
  std::array<PerceivedColor, 360> colors;
  std::array<double, 360> warmth;

  explicit ColorCircle(const PerceivedColor &color) {
    for (int hue = 0; hue < 360; ++hue) {
      const QRgb shown = TonePalette{double(hue), color.chroma}.color(color.tone);
      colors[hue] = PerceivedColor::of(shown);
      warmth[hue] = warmthOf(shown);
    }
  }

  double stepTo(int hue) const { return std::abs(warmth[hue % 360] - warmth[(hue + 359) % 360]); }
};

// Whether going up from one hue one passes the given one before the other end.
bool isBetween(double hue, double from, double to) {
  // From 350 to 10 the way leads over 0, so 355 and 5 lie between, but 180 doesn't.
  return from < to ? from <= hue && hue <= to : from <= hue || hue <= to;
}

}  // namespace

PerceivedColor neighbourOf(const PerceivedColor &color) {
  const ColorCircle circle(color);
  const int start = qRound(color.hue);
  double all = 0;
  for (int hue = start + 1; hue < start + 360; ++hue) all += circle.stepTo(hue);

  int hue = start;
  // Changes count alike whether they warm or cool. If all hues are equally warm, the sum is 0 and
  // the starting hue stays.
  for (double passed = 0; passed < all / 6;) passed += circle.stepTo(++hue);
  return circle.colors[hue % 360];
}

PerceivedColor complementOf(const PerceivedColor &color) {
  const ColorCircle circle(color);
  const auto [coldest, warmest] = std::ranges::minmax_element(circle.warmth);
  const double cold = circle.colors[coldest - circle.warmth.begin()].hue;
  const double warm = circle.colors[warmest - circle.warmth.begin()].hue;
  const bool warms = isBetween(color.hue, cold, warm);
  // Mirrors the warmth within the circle's range: with -40 as the coldest, 60 as the warmest and
  // 50 here, -30 is wanted.
  const double wanted = *coldest + *warmest - warmthOf(TonePalette{color.hue, color.chroma}.color(color.tone));

  int nearest = qRound(color.hue) % 360;
  double smallest = std::numeric_limits<double>::max();
  for (int hue = 0; hue < 360; ++hue) {
    const double distance = std::abs(circle.warmth[hue] - wanted);
    // A warmth usually occurs on both ways between coldest and warmest, so only the way without
    // the given colour is searched.
    if (!isBetween(hue, warms ? warm : cold, warms ? cold : warm) || distance >= smallest) continue;
    nearest = hue;
    smallest = distance;
  }
  return circle.colors[nearest];
}

PerceivedColor pleasant(PerceivedColor color) {
  if (qRound(color.hue) >= 90 && qRound(color.hue) <= 111 && qRound(color.chroma) > 16 && qRound(color.tone) < 65)
    color.tone = 70;
  return color;
}

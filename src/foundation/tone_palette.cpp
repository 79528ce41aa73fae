#include "tone_palette.h"

#include <QtMath>
#include <algorithm>
#include <array>

// The appearance model is CAM16, seen in daylight (D65) with an average surround before a mid-grey background.
namespace {

using Triple = std::array<double, 3>;
using Matrix = std::array<Triple, 3>;

constexpr Matrix xyzOfLinear{
    {{0.41233895, 0.35762064, 0.18051042}, {0.2126, 0.7152, 0.0722}, {0.01932141, 0.11916382, 0.95034478}}};
constexpr Matrix linearOfXyz{{{3.2413774792388685, -1.5376652402851851, -0.49885366846268053},
                              {-0.9691452513005321, 1.8758853451067872, 0.04156585616912061},
                              {0.05562093689691305, -0.20395524564742123, 1.0571799111220335}}};
constexpr Matrix conesOfXyz{
    {{0.401288, 0.650173, -0.051461}, {-0.250268, 1.204414, 0.045854}, {-0.002079, 0.048952, 0.953127}}};
constexpr Matrix xyzOfCones{{{1.8620678550872327, -1.0112546305316843, 0.14918677544445175},
                             {0.38752654323613717, 0.6214474419314753, -0.008973985167612518},
                             {-0.015841498849333856, -0.03412293802851557, 1.0499644368778496}}};
constexpr Triple whitePoint{95.047, 100, 108.883};

constexpr Triple operator*(const Matrix &m, const Triple &v) {
  const auto row = [&](int i) { return m[i][0] * v[0] + m[i][1] * v[1] + m[i][2] * v[2]; };
  return {row(0), row(1), row(2)};
}

constexpr double adaptingLuminance = 11.725677;
constexpr double surroundImpact = 0.69;

struct Viewing {
  Triple discount;      // weakens each cone by the colour of the light
  double luminance;     // F_L
  double brightening;   // N_bb, also N_cb
  double exponent;      // of the lightness: c · z
  double chromaFactor;  // of the background
  double white = 0;     // achromatic response to white

  Viewing() {
    const double background = luminanceOfTone(50) / 100;
    const double degree = 1 - std::exp((-adaptingLuminance - 42) / 92) / 3.6;
    const Triple cones = conesOfXyz * whitePoint;
    for (int i = 0; i < 3; ++i) discount[i] = degree * 100 / cones[i] + 1 - degree;

    const double k = 1 / (5 * adaptingLuminance + 1);
    const double k4 = k * k * k * k;
    luminance = k4 * adaptingLuminance + 0.1 * (1 - k4) * (1 - k4) * std::cbrt(5 * adaptingLuminance);
    brightening = 0.725 / std::pow(background, 0.2);
    exponent = surroundImpact * (1.48 + std::sqrt(background));
    chromaFactor = std::pow(1.64 - std::pow(0.29, background), 0.73);
    white = achromatic(adapt(cones));
  }

  Triple adapt(const Triple &cones) const {
    Triple adapted;
    for (int i = 0; i < 3; ++i) {
      const double response = std::pow(luminance * discount[i] * std::abs(cones[i]) / 100, 0.42);
      adapted[i] = std::copysign(400 * response / (response + 27.13), cones[i]);
    }
    return adapted;
  }

  Triple restore(const Triple &adapted) const {
    Triple cones;
    for (int i = 0; i < 3; ++i) {
      const double size = std::abs(adapted[i]);
      const double response = std::max(0.0, 27.13 * size / (400 - size));
      cones[i] = std::copysign(100 / (luminance * discount[i]) * std::pow(response, 1 / 0.42), adapted[i]);
    }
    return cones;
  }

  double achromatic(const Triple &adapted) const {
    return (2 * adapted[0] + adapted[1] + adapted[2] / 20) * brightening;
  }

  double hueFactor(double radians) const { return 50000.0 / 13 * 0.25 * (std::cos(radians + 2) + 3.8) * brightening; }
};

const Viewing &viewing() {
  static const Viewing conditions;
  return conditions;
}

double linear(int channel) {
  const double value = channel / 255.0;
  return 100 * (value <= 0.040449936 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4));
}

int channel(double linear) {
  const double value = linear / 100;
  const double encoded = value <= 0.0031308 ? value * 12.92 : 1.055 * std::pow(value, 1 / 2.4) - 0.055;
  return std::clamp(qRound(encoded * 255), 0, 255);
}

QRgb grey(double luminance) {
  const int value = channel(luminance);
  return qRgb(value, value, value);
}

// The colours of one hue, by lightness and chroma, as linear red, green and blue from 0 to 100.
class HueSlice {
 public:
  explicit HueSlice(double hue)
      : m_cos(std::cos(qDegreesToRadians(hue))),
        m_sin(std::sin(qDegreesToRadians(hue))),
        m_factor(viewing().hueFactor(qDegreesToRadians(hue))) {}

  Triple xyz(double lightness, double chroma) const {
    const Viewing &view = viewing();
    const double root = std::sqrt(lightness / 100);
    const double t = root == 0 ? 0 : std::pow(chroma / root / view.chromaFactor, 1 / 0.9);
    const double response = view.white * std::pow(lightness / 100, 1 / view.exponent) / view.brightening;
    const double size = 23 * (response + 0.305) * t / (23 * m_factor + 11 * t * m_cos + 108 * t * m_sin);
    const double a = size * m_cos, b = size * m_sin;
    return xyzOfCones *
           view.restore({(460 * response + 451 * a + 288 * b) / 1403, (460 * response - 891 * a - 261 * b) / 1403,
                         (460 * response - 220 * a - 6300 * b) / 1403});
  }

  // The colour of this luminance, which grows about with the square of the lightness.
  Triple linearAt(double luminance, double chroma) const {
    double lightness = 11 * std::sqrt(luminance);
    for (int i = 0; i < 5; ++i) {
      const double found = xyz(lightness, chroma)[1];
      if (found <= 0) break;
      lightness -= (found - luminance) * lightness / (2 * found);
    }
    return linearOfXyz * xyz(lightness, chroma);
  }

 private:
  double m_cos, m_sin, m_factor;
};

bool isShown(const Triple &linear) {
  return std::ranges::all_of(linear, [](double value) { return value > -0.01 && value < 100.01; });
}

}  // namespace

std::array<double, 3> measured(QRgb color) {
  return xyzOfLinear * Triple{linear(qRed(color)), linear(qGreen(color)), linear(qBlue(color))};
}

double toneOfLuminance(double luminance) {
  const double share = luminance / 100;
  return share <= 216.0 / 24389 ? share * 24389 / 27 : 116 * std::cbrt(share) - 16;
}

double luminanceOfTone(double tone) {
  const double root = (tone + 16) / 116;
  return tone <= 8 ? 100 * tone * 27 / 24389 : 100 * root * root * root;
}

double contrastOfTones(double one, double other) {
  const double first = luminanceOfTone(one) + 5, second = luminanceOfTone(other) + 5;
  return std::max(first, second) / std::min(first, second);
}

PerceivedColor PerceivedColor::of(QRgb color) {
  const Viewing &view = viewing();
  const Triple xyz = measured(color);
  const auto [red, green, blue] = view.adapt(conesOfXyz * xyz);
  const double a = (11 * red - 12 * green + blue) / 11;
  const double b = (red + green - 2 * blue) / 9;
  const double radians = std::atan2(b, a);
  const double lightness = std::pow(view.achromatic({red, green, blue}) / view.white, view.exponent);
  const double t = view.hueFactor(radians) * std::hypot(a, b) / ((20 * red + 20 * green + 21 * blue) / 20 + 0.305);
  const double hue = qRadiansToDegrees(radians);
  return {.hue = hue < 0 ? hue + 360 : hue,
          .chroma = std::pow(t, 0.9) * view.chromaFactor * std::sqrt(lightness),
          .tone = toneOfLuminance(xyz[1])};
}

QRgb TonePalette::color(double tone) const {
  const double luminance = luminanceOfTone(tone);
  if (chroma < 0.0001 || tone < 0.0001 || tone > 99.9999) return grey(luminance);

  const HueSlice slice(hue);
  Triple best = slice.linearAt(luminance, chroma);
  if (!isShown(best)) {
    double low = 0, high = chroma;
    for (int i = 0; i < 12; ++i) {
      const double middle = (low + high) / 2;
      const Triple candidate = slice.linearAt(luminance, middle);
      if (isShown(candidate)) {
        low = middle;
        best = candidate;
      } else {
        high = middle;
      }
    }
    if (low == 0) return grey(luminance);
  }
  return qRgb(channel(best[0]), channel(best[1]), channel(best[2]));
}

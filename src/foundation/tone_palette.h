#pragma once

#include <QRgb>
#include <array>

// A colour as the eye sorts it: hue in degrees, chroma from grey upwards, tone from black (0) to white (100).
struct PerceivedColor {
  double hue = 0;
  double chroma = 0;
  double tone = 0;

  static PerceivedColor of(QRgb color);
};

// All colours of one hue and chroma, one for each tone. Where the screen can't show that much chroma, there is less.
struct TonePalette {
  double hue = 0;
  double chroma = 0;

  QRgb color(double tone) const;
};

// The colour as the standard observer measures it (CIE XYZ, white is 100).
std::array<double, 3> measured(QRgb color);

double toneOfLuminance(double luminance);
double luminanceOfTone(double tone);

// The contrast of two tones, from 1 to 21.
double contrastOfTones(double one, double other);

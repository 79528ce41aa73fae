#include "morphing_star.h"

#include <QPainter>
#include <QtMath>

#include "star_shape.h"

namespace {

struct Keyframe {
  StarNumbers star;
  double width = 1;
  double height = 1;
};

constexpr Keyframe keyframes[]{
    {{10, 0.78, 0.55, 0.35, 0}},       {{9, 0.86, 0.62, 0.28, 0}}, {{5, 0.81, 0.25, 0, 0}},
    {{2, 1, 0.5, 0.5, 1}, 0.95, 0.52}, {{8, 0.58, 0.52, 0.18, 0}}, {{4, 0.78, 0.62, 0.28, 0}},
    {{2, 1, 0.5, 0.5, 1}, 0.62, 0.95},
};
constexpr int shapes = std::size(keyframes);

// How far one shape has become the next: a spring with stiffness 200 and damping 16.97, pushed at speed 5.
double springAt(double seconds) {
  constexpr double fading = 16.97056274847714 / 2;
  const double swing = std::sqrt(200 - fading * fading);
  const double rest = std::cos(swing * seconds) + (fading - 5) / swing * std::sin(swing * seconds);
  return std::clamp(1 - std::exp(-fading * seconds) * rest, 0.0, 1.0);
}

Keyframe mixed(const Keyframe &from, const Keyframe &to, double share) {
  const auto mix = [=](double a, double b) { return a + (b - a) * share; };
  return {{mix(from.star.points, to.star.points), mix(from.star.innerRadius, to.star.innerRadius),
           mix(from.star.pointRounding, to.star.pointRounding), mix(from.star.valleyRounding, to.star.valleyRounding),
           mix(from.star.squash, to.star.squash)},
          mix(from.width, to.width),
          mix(from.height, to.height)};
}

}  // namespace

void MorphingStar::paint(QPainter *painter) {
  const int shape = int(m_phase) % shapes;
  const double share = springAt(m_phase - int(m_phase));
  const Keyframe now = mixed(keyframes[shape], keyframes[(shape + 1) % shapes], share);
  const double side = 19.0 / 24 * std::min(width(), height());
  QRectF box(0, 0, side * now.width, side * now.height);
  box.moveCenter({0, 0});
  painter->translate(boundingRect().center());
  painter->rotate(90 * (int(m_phase) + share));
  painter->fillPath(starPath(box, now.star), m_color);
}

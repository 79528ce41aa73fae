#include "user_scroll.h"

constexpr double wheelStep = 80;
constexpr int gesturePause = 300;

UserScroll::UserScroll(QObject *parent) : QObject(parent) {
  m_glide.setDuration(120);
  m_glide.setEasingCurve(QEasingCurve::OutCubic);
  connect(&m_glide, &QVariantAnimation::valueChanged, this, [this](const QVariant &position) {
    if (m_view) m_view->setProperty("contentY", position);
  });
}

void UserScroll::setView(QQuickItem *view) {
  m_view = view;
  view->installEventFilter(this);
}

void UserScroll::by(double distance) { scroll(distance, true); }

bool UserScroll::scroll(double distance, bool glides) {
  const double position = number("contentY");
  const double start = number("originY") - number("topMargin");
  const double end =
      qMax(start, number("originY") + number("contentHeight") + number("bottomMargin") - m_view->height());
  const bool isGliding = m_glide.state() == QAbstractAnimation::Running;
  const double goal = qBound(start, (isGliding ? m_glide.endValue().toDouble() : position) + distance, end);
  if (qFuzzyCompare(1 + goal, 1 + position)) return isGliding;

  emit moved(goal - position);
  m_glide.stop();
  if (glides) {
    m_glide.setStartValue(position);
    m_glide.setEndValue(goal);
    m_glide.start();
  } else {
    m_view->setProperty("contentY", goal);
  }
  return true;
}

bool UserScroll::turn(const QWheelEvent &wheel) {
  // A trackpad tells pixels and glides by itself, a wheel counts steps.
  const bool isExact = !wheel.pixelDelta().isNull();
  const double distance = isExact ? -wheel.pixelDelta().y() : -wheel.angleDelta().y() / 120.0 * wheelStep;
  if (!m_sinceWheel.isValid() || m_sinceWheel.elapsed() > gesturePause) m_gestureMoved = false;
  m_sinceWheel.start();
  if (distance == 0) return m_gestureMoved;

  if (scroll(distance, !isExact)) m_gestureMoved = true;
  if (!m_gestureMoved && wheel.phase() != Qt::ScrollMomentum) emit pulled(distance);
  return m_gestureMoved;
}

bool UserScroll::eventFilter(QObject *watched, QEvent *event) {
  if (event->type() != QEvent::Wheel || !m_isEnabled) return QObject::eventFilter(watched, event);
  // What doesn't move this view may move the one around it.
  event->setAccepted(turn(*static_cast<QWheelEvent *>(event)));
  return true;
}

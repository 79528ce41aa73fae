#include "stray_input.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QQuickWindow>
#include <QStyleHints>

namespace {

bool movesFocus(int key) {
  return (key >= Qt::Key_Home && key <= Qt::Key_PageDown) || key == Qt::Key_Tab || key == Qt::Key_Backtab;
}

bool pressesButton(int key, const QQuickItem *item) {
  const bool presses = key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space;
  return presses && item && item->inherits("QQuickAbstractButton");
}

}  // namespace

StrayInput::StrayInput() { QCoreApplication::instance()->installEventFilter(this); }

bool StrayInput::eventFilter(QObject *watched, QEvent *event) {
  // Others also come while the window is being destroyed.
  const QEvent::Type type = event->type();
  if (type != QEvent::KeyPress && type != QEvent::MouseButtonRelease && type != QEvent::MouseButtonDblClick)
    return false;
  const auto *window = qobject_cast<QQuickWindow *>(watched);
  if (!window) return false;

  if (type == QEvent::KeyPress) return isStray(*window, *static_cast<QKeyEvent *>(event));
  if (type == QEvent::MouseButtonDblClick) return takeBack(*window);
  m_clicked = window->mouseGrabberItem();
  return false;
}

bool StrayInput::isStray(const QQuickWindow &window, const QKeyEvent &key) {
  QQuickItem *used = window.activeFocusItem();
  if (key.isAutoRepeat() && !movesFocus(key.key())) return used != m_typedInto;
  const int press = pressesButton(key.key(), used) ? key.key() : 0;
  const bool isSecond = std::exchange(m_press, press) == press && press != 0 &&
                        !m_sincePress.hasExpired(QGuiApplication::styleHints()->mouseDoubleClickInterval());
  if (isSecond && (used != m_typedInto || !used->property("steps").toBool())) return true;
  m_sincePress.start();
  m_typedInto = used;
  return false;
}

// The second press has arrived by now, but what it pressed only acts when it is let go.
bool StrayInput::takeBack(const QQuickWindow &window) {
  QQuickItem *hit = window.mouseGrabberItem();
  // What lies beside a popup would wait for the release, and take no further click.
  if (!hit || hit == m_clicked || hit->inherits("QQuickOverlay")) return false;
  hit->ungrabMouse();
  return true;
}

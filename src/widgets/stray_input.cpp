#include "stray_input.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QQuickWindow>

namespace {

bool movesFocus(int key) {
  return (key >= Qt::Key_Home && key <= Qt::Key_PageDown) || key == Qt::Key_Tab || key == Qt::Key_Backtab;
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
  if (key.isAutoRepeat() && !movesFocus(key.key())) return window.activeFocusItem() != m_typedInto;
  m_typedInto = window.activeFocusItem();
  return false;
}

// The second press has arrived by now, but what it pressed only acts when it is let go.
bool StrayInput::takeBack(const QQuickWindow &window) {
  QQuickItem *hit = window.mouseGrabberItem();
  if (!hit || hit == m_clicked) return false;
  hit->ungrabMouse();
  return true;
}

#include "stray_input.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QQuickWindow>

namespace {

// These move the focus themselves.
bool isOnItsWay(int key) { return key >= Qt::Key_Home && key <= Qt::Key_PageDown; }
bool isTab(int key) { return key == Qt::Key_Tab || key == Qt::Key_Backtab; }

}  // namespace

StrayInput::StrayInput() { QCoreApplication::instance()->installEventFilter(this); }

bool StrayInput::eventFilter(QObject *watched, QEvent *event) {
  auto *window = qobject_cast<QQuickWindow *>(watched);
  if (!window) return false;

  if (event->type() == QEvent::KeyPress) {
    const auto &key = *static_cast<QKeyEvent *>(event);
    if (key.isAutoRepeat() && !isOnItsWay(key.key()) && !isTab(key.key()))
      return window->activeFocusItem() != m_typedInto;
    m_typedInto = window->activeFocusItem();
  } else if (event->type() == QEvent::MouseButtonRelease) {
    m_clicked = window->mouseGrabberItem();
  } else if (event->type() == QEvent::MouseButtonDblClick) {
    QQuickItem *hit = window->mouseGrabberItem();
    if (!hit || hit == m_clicked) return false;
    hit->ungrabMouse();
    return true;
  }
  return false;
}

#include "keyboard_use.h"

#include <QCoreApplication>
#include <QKeyEvent>

namespace {

// Alone they only prepare something else, such as a picture of the screen.
bool isModifier(int key) { return key >= Qt::Key_Shift && key <= Qt::Key_ScrollLock; }

}  // namespace

KeyboardUse::KeyboardUse(QObject *parent) : QObject(parent) { QCoreApplication::instance()->installEventFilter(this); }

void KeyboardUse::follow(QQuickItem *item, QQuickItem *next) { next->stackAfter(item); }

bool KeyboardUse::eventFilter(QObject *watched, QEvent *event) {
  const bool isKey = event->type() == QEvent::KeyPress && !isModifier(static_cast<QKeyEvent *>(event)->key());
  const bool isPointer = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::TouchBegin;
  if ((isKey || isPointer) && std::exchange(m_current, isKey) != isKey) emit changed();
  return QObject::eventFilter(watched, event);
}

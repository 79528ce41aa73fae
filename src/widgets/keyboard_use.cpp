#include "keyboard_use.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QQuickWindow>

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
  if (event->type() == QEvent::FocusOut)
    if (auto *item = qobject_cast<QQuickItem *>(watched); item && !item->isEnabled()) m_disabled = item;
  if (isKey && goesOn(qobject_cast<QQuickWindow *>(watched), *static_cast<QKeyEvent *>(event))) return true;
  return QObject::eventFilter(watched, event);
}

// What stands around the control has got the focus. From there Tab would go to the first control.
bool KeyboardUse::goesOn(const QQuickWindow *window, const QKeyEvent &key) {
  if (key.key() != Qt::Key_Tab && key.key() != Qt::Key_Backtab) return false;
  const QQuickItem *focused = window ? window->activeFocusItem() : nullptr;
  if (!focused || !m_disabled || !m_disabled->isVisible() || !focused->isAncestorOf(m_disabled)) return false;
  const bool forward = key.key() == Qt::Key_Tab;
  m_disabled->nextItemInFocusChain(forward)->forceActiveFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
  return true;
}

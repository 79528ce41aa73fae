#pragma once

#include <QElapsedTimer>
#include <QPointer>
#include <QQuickItem>

class QKeyEvent;

// A held key and a double click belong to the control on which they began: what comes up meanwhile, or slides under the
// pointer, gets nothing of them. Two quick presses of a button by a key count for one, as a double click does. One
// stands in main.
class StrayInput : public QObject {
 public:
  StrayInput();

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  bool isStray(const QQuickWindow &window, const QKeyEvent &key);
  bool takeBack(const QQuickWindow &window);

  QPointer<QQuickItem> m_typedInto;
  int m_press = 0;  // the last key, if it pressed a button
  QElapsedTimer m_sincePress;
  QPointer<QQuickItem> m_clicked;
};

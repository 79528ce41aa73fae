#pragma once

#include <QPointer>
#include <QQuickItem>

class QKeyEvent;

// A held key and a double click belong to the control on which they began: what comes up meanwhile, or slides under the
// pointer, gets nothing of them. One stands in main.
class StrayInput : public QObject {
 public:
  StrayInput();

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  bool isStray(const QQuickWindow &window, const QKeyEvent &key);
  bool takeBack(const QQuickWindow &window);

  QPointer<QQuickItem> m_typedInto;
  QPointer<QQuickItem> m_clicked;
};

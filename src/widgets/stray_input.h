#pragma once

#include <QPointer>
#include <QQuickItem>

// A held key and a double click belong to the control on which they began: what comes up meanwhile, or slides under the
// pointer, gets nothing of them. One stands in main.
class StrayInput : public QObject {
 public:
  StrayInput();

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  QPointer<QQuickItem> m_typedInto;
  QPointer<QQuickItem> m_clicked;
};

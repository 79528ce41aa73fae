#pragma once

#include <QQmlEngine>

// Whether the user works by keyboard just now. Only then the control that has the focus shows it, however it got it.
class KeyboardUse : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(bool current MEMBER m_current NOTIFY changed FINAL)

 public:
  explicit KeyboardUse(QObject *parent = nullptr);

 signals:
  void changed();

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  bool m_current = false;
};

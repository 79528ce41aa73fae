#pragma once

#include <QQmlEngine>

// Has a screen reader say what appears away from the keyboard: Speech.say(text). The program passes it on.
class Speech : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  static Speech &of(QQmlEngine &engine) {
    return *engine.singletonInstance<Speech *>(qmlTypeId("Tarsil.Widgets", 1, 0, "Speech"));
  }

 signals:
  void say(const QString &text);
};

#pragma once

#include <QQmlEngine>

// The land under the node map, also in the colours of the dark theme.
class WorldPicture : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  static WorldPicture *create(QQmlEngine *engine, QJSEngine *);

  Q_INVOKABLE QString source(bool dark) const;

 private:
  explicit WorldPicture(QQmlEngine &engine);
};

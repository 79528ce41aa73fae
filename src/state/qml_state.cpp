#include "qml_state.h"

#include <QDebug>

QmlState &QmlState::of(QQmlEngine &engine) {
  auto *known = engine.findChild<QmlState *>();
  return known ? *known : *new QmlState(engine);
}

QVariant QmlState::updateValue(const QString &name, const QVariant &) {
  qWarning() << "a view tried to change" << name;
  return value(name);
}

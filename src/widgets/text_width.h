#pragma once

#include <QFont>
#include <QQmlEngine>

// The room that a text needs to keep its lines. What a Text that wraps would take itself differs a little with every
// break, and a width that is bound to it goes in a circle.
class TextWidth : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  Q_INVOKABLE static qreal of(QString text, const QFont &font);
};

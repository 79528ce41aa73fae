#pragma once

#include <QClipboard>
#include <QGuiApplication>
#include <QQmlEngine>

// The system's clipboard for QML.
class Clipboard : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  Q_INVOKABLE static void copy(const QString &text) { QGuiApplication::clipboard()->setText(text); }
};

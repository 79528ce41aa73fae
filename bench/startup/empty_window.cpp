// What the program's start is measured against: the least that a Qt Quick program with a window can be.

#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickStyle>

int main(int argc, char **argv) {
  QGuiApplication application(argc, argv);
  QQuickStyle::setStyle("Basic");
  QQmlApplicationEngine engine;
  engine.loadData("import QtQuick.Controls\nApplicationWindow { visible: true; width: 1280; height: 720 }");
  return application.exec();
}

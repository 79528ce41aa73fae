#include <QTest>

#include "driven_program.h"

// The window as a Mac's user expects it, and the pages in it.
class WindowJourney : public QObject {
  Q_OBJECT
 private slots:
  void aClickInTheDockBringsTheWindowBackAsItWas() {
    DrivenProgram program;
    program.start();
    program.item("shell");
    program.resize(900, 640);
    program.closeWindow();
    QTRY_VERIFY(!program.hasWindow());

    program.clickInDock();
    QTRY_VERIFY(program.hasWindow());
    QVERIFY(program.item("shell")["width"] == 900);

    program.kill();
    program.start();
    QVERIFY(program.item("shell")["width"] == 900);
  }

  // For the eye: build/screenshots.
  void largeTextInANarrowWindow() {
    DrivenProgram program;
    program.storeConfig(
        {{"appSettingProps", {{"locale", "ru"}}}, {"themeProps", {{"textScale", {{"enable", true}, {"scale", 1.4}}}}}});
    program.start();
    program.item("shell");
    program.resize(380, 800);
    program.takePicture("home-ru-140-narrow");
    program.resize(800, 600);
    program.takePicture("home-ru-140-wide");
  }
};
QTEST_GUILESS_MAIN(WindowJourney)
#include "window_journey.moc"

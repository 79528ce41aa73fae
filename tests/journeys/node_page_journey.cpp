#include <QTest>

#include "driven_program.h"

// Who wants another node looks at the page of nodes.
class NodePageJourney : public QObject {
  Q_OBJECT

  static void open(DrivenProgram &program, const char *theme, const char *language = "en", double textScale = 1) {
    program.giveProfile(DrivenProgram::look(theme, language, textScale));
    program.changeCore(
        {{"nodes", {{"香港 01", 38}, {"香港 02", 41}, {"台湾 01", 58}, {"东京 01", 320}, {"伦敦 01", -1}}}});
    program.open();
    program.click("side-bar-proxies");
  }

 private slots:
  void heTestsThemAndTakesTheFastest() {
    DrivenProgram program;
    open(program, "light");
    program.click("tarsil-node-status-delay-test");
    QTRY_COMPARE_WITH_TIMEOUT(program.text("tarsil-node-test-香港 01"), "Latency 38 ms", 20000);
    QTRY_COMPARE_WITH_TIMEOUT(program.text("tarsil-node-test-伦敦 01"), "Timeout", 20000);
    program.click("tarsil-node-name-香港 01");
    program.click("side-bar-dashboard");
    QTRY_COMPARE(program.text("current-node"), "香港 01");
    program.takePicture("dashboard-with-map");
    program.click("side-bar-proxies");
    program.click("tarsil-node-status-update");
    QTRY_COMPARE_WITH_TIMEOUT(program.text("toast-message"), "Latest node information loaded", 20000);
    QTRY_VERIFY(jsonToText(program.item("tarsil-node-status-availability")["value"]).endsWith(u'%'));
    program.takePictures("nodes");
  }

  void inTheDark() {
    DrivenProgram program;
    open(program, "dark");
    program.item("tarsil-node-row-香港 01");
    program.takePictures("nodes-dark");
  }

  void inLargeRussianLetters() {
    DrivenProgram program;
    open(program, "light", "ru", 1.4);
    program.item("tarsil-node-row-香港 01");
    program.takePictures("nodes-ru-140");
  }
};
QTEST_GUILESS_MAIN(NodePageJourney)
#include "node_page_journey.moc"

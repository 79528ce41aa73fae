#include <QTest>

#include "driven_program.h"

// Look at groups and nodes, find the slow one, take a better one.
class NodesJourney : public QObject {
  Q_OBJECT

  static void openSelector(DrivenProgram &program) {
    program.giveProfile();
    program.changeCore({{"nodes",
                         {{"香港 01", 38},
                          {"香港 02", 41},
                          {"台湾 01", 58},
                          {"东京 01", 1320},
                          {"东京 02", "hang"},
                          {"伦敦 01", -1},
                          {"洛杉矶 01", 158},
                          {"新加坡 01", 74}}}});
    program.open();
    program.click("tarsil-desktop-node-entry");
  }

  static QStringList choices(const DrivenProgram &program) {
    QStringList choices;
    for (const QByteArray &line : program.outside("core-calls.jsonl").split('\n'))
      if (line.contains("\"changeProxy\"")) {
        const Json change = parseJson(line)["arguments"];
        choices.append(jsonToText(change["group-name"]) + " " + jsonToText(change["proxy-name"]));
      }
    return choices;
  }

 private slots:
  void aSlowNodeIsFoundAndLeft() {
    DrivenProgram program;
    openSelector(program);
    program.click("tarsil-selector-test");
    QTRY_COMPARE(program.text("tarsil-selector-test-欧美节点"), "Latency 158 ms");
    program.takePicture("node-selector-wide-light");
    program.click("proxy-group-欧美节点");
    program.click("node-伦敦 01");
    program.click("proxy-group-节点选择");
    program.click("node-欧美节点");
    QTRY_COMPARE(choices(program), QStringList({"欧美节点 伦敦 01", "节点选择 欧美节点"}));

    program.click("tarsil-selector-sort");
    program.takePicture("node-selector-sort");
    program.key(Qt::Key_Escape);
    program.resize(380, 800);
    program.takePicture("node-selector-compact");
    program.key(Qt::Key_Escape);
    QTRY_VERIFY(!program.isShown("node-selector"));

    program.chooseInTray("东京 02");
    QTRY_COMPARE(choices(program).last(), "节点选择 东京 02");

    // The node in use stands in the middle of the list.
    program.resize(1280, 820);
    program.click("tarsil-desktop-node-entry");
    const int middle = program.item("tarsil-selector-nodes")["y"].get<int>();
    QTRY_VERIFY(std::abs(program.item("node-东京 02")["y"].get<int>() - middle) < 40);
  }
};
QTEST_GUILESS_MAIN(NodesJourney)
#include "nodes_journey.moc"

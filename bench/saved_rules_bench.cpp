#include "nodes_screen.h"
#include "profile_import.h"
#include "saved_rules_controller.h"

// What the frames of the page with a person's own rules cost, if he has 20,000; see nodes_screen.h.
//
//   xvfb-run -s "-screen 0 1400x1000x24" build/bench/saved_rules_bench

namespace {

struct Screen : NodesScreen {
  Screen() {
    MigrationData data{.profiles = {{.id = 7, .label = "Home"}}};
    for (qint64 id = 1; id <= 20000; ++id) {
      data.rules.append({.id = id, .ruleAction = RuleAction::DOMAIN_SUFFIX, .ruleTarget = "DIRECT"});
      data.rules.last().content = QStringLiteral("host-%1.example.com").arg(id);
      data.links.append({.profileId = 7, .ruleId = id, .scene = RuleScene::added});
    }
    resultOf(saveAllProfileData(program.database, data));
    engine.rootContext()->setContextProperty("page", &rules);
    show(R"(Loader {
      anchors.fill: parent
      Component.onCompleted: setSource("qrc:/Tarsil/Settings/SavedRulesPage.qml", { rules: page })
    })");
    QTRY_COMPARE(rules.rules()->rowCount(), 20000);
    QTest::qWait(1000);
  }
  ~Screen() { window.reset(); }

  SavedRulesController rules{program.services, program.database, program.connection};
};

}  // namespace

static void scrolling(benchmark::State &state) {
  Screen screen;
  screen.run(state, 300, [&](int) { screen.turnWheel({600, 500}); });
}

static void movingARule(benchmark::State &state) {
  Screen screen;
  screen.run(state, 600, [&](int frame) {
    if (frame == 10) screen.rules.reorder(2, 15000);
  });
}

MEASURE(scrolling);
MEASURE(movingARule);

int main(int argc, char **argv) { return measureFrames(argc, argv); }

#include "../tests/core/test_connection.h"
#include "../tests/widgets/test_services.h"
#include "measured_window.h"
#include "profile_import.h"
#include "saved_rules_controller.h"

// What the frames of the page with a person's own rules cost, if he has 20,000; see measured_window.h.
//
//   xvfb-run -s "-screen 0 1400x1000x24" build/bench/saved_rules_bench

namespace {

struct Program : TestConnection, TestServices {
  // The sandbox's core would read so many rules for seconds.
  Program() : TestServices(state, core.paths) { core.switchTo(R"({"answers": {"setupConfig": ""}})"); }
  SavedRulesController rules{services, database, connection};
};

struct Screen : MeasuredWindow {
  Screen() {
    MigrationData data{.profiles = {{.id = 7, .label = "Home"}}};
    for (qint64 id = 1; id <= 20000; ++id) {
      data.rules.append({.id = id, .ruleAction = RuleAction::DOMAIN_SUFFIX, .ruleTarget = "DIRECT"});
      data.rules.last().content = QStringLiteral("host-%1.example.com").arg(id);
      data.links.append({.profileId = 7, .ruleId = id, .scene = RuleScene::added});
    }
    resultOf(saveAllProfileData(program.database, data));
    engine.rootContext()->setContextProperty("page", &program.rules);
    show(R"(Loader {
      objectName: "place"
      anchors.fill: parent
      active: false
      Component.onCompleted: setSource("qrc:/Tarsil/Settings/SavedRulesPage.qml", { rules: page })
    })");
    QTRY_COMPARE(list.rowCount(), 20000);
    QTest::qWait(1000);
  }
  ~Screen() { window.reset(); }

  void setOpen(bool open) { item("place")->setProperty("active", open); }
  QQuickItem *view() const { return item("saved-rules-list"); }

  Program program;
  QAbstractItemModel &list = *program.rules.rules();
};

struct OpenedScreen : Screen {
  OpenedScreen() {
    setOpen(true);
    QTest::qWait(1000);
  }
};

}  // namespace

// Other pages have loaded the kit before.
static void openingThePage(benchmark::State &state) {
  OpenedScreen screen;
  screen.setOpen(false);
  screen.run(state, 100, [&](int frame) {
    if (frame == 10) screen.setOpen(true);
  });
}

static void scrolling(benchmark::State &state) {
  OpenedScreen screen;
  screen.run(state, 300, [&](int) { screen.turnWheel({600, 500}); });
}

// By the mouse, from the end to the beginning, where it is let go. The core gets the new order.
static void draggingARule(benchmark::State &state) {
  OpenedScreen screen;
  QMetaObject::invokeMethod(screen.view(), "positionViewAtEnd");
  QTest::qWait(500);
  QPoint pointer = screen.item("saved-rule-20000")->mapToScene({40, 40}).toPoint();
  QTest::mousePress(screen.window.get(), Qt::LeftButton, {}, pointer);
  bool isHeld = true;
  screen.run(state, 3000, [&](int) {
    if (!isHeld) return;
    if (pointer.y() > 10) {
      pointer.ry() -= 10;
      QTest::mouseMove(screen.window.get(), pointer);
    } else if (screen.view()->property("atYBeginning").toBool()) {
      QTest::mouseRelease(screen.window.get(), Qt::LeftButton, {}, pointer);
      isHeld = false;
    }
  });
  if (screen.list.index(0, 0).data(screen.list.roleNames().key("ruleId")) != "20000")
    state.SkipWithError("it isn't there");
}

// Out of sight: the list stays where it is.
static void movingARule(benchmark::State &state) {
  OpenedScreen screen;
  screen.run(state, 600, [&](int frame) {
    if (frame == 10) screen.program.rules.reorder(19999, 15000);
  });
}

MEASURE(openingThePage);
MEASURE(scrolling);
MEASURE(draggingARule);
MEASURE(movingARule);

int main(int argc, char **argv) { return measureFrames(argc, argv); }

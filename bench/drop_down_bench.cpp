#include "measured_window.h"
#include "named_rows.h"

// What the frames cost while somebody chooses among 10,000 cities; see measured_window.h.
//
//   xvfb-run -s "-screen 0 1400x1000x24" build/bench/drop_down_bench

namespace {

struct Screen : MeasuredWindow {
  Screen() {
    QStringList names;
    for (int i = 0; i < 10000; ++i) names.append(QString::number(i));
    cities.setNames(names);
    show(R"(DropDown { objectName: "city"; width: 300; options: []; value: "5000" })");
  }
  ~Screen() { window.reset(); }

  void offer() { item("city")->setProperty("options", QVariant::fromValue(&cities)); }
  void open() {
    item("city")->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(window.get(), Qt::Key_Return);
  }

  NamedRows cities{{{"text", [](const QString &name) { return "City " + name; }}}};
};

}  // namespace

static void offeringTheCities(benchmark::State &state) {
  Screen screen;
  screen.run(state, 100, [&](int frame) {
    if (frame == 10) screen.offer();
  });
}

static void openingTheList(benchmark::State &state) {
  Screen screen;
  screen.offer();
  screen.run(state, 100, [&](int frame) {
    if (frame == 10) screen.open();
  });
}

static void scrolling(benchmark::State &state) {
  Screen screen;
  screen.offer();
  screen.open();
  QTest::qWait(500);
  screen.run(state, 300, [&](int) { screen.turnWheel({150, 100}); });
}

MEASURE(offeringTheCities);
MEASURE(openingTheList);
MEASURE(scrolling);

int main(int argc, char **argv) { return measureFrames(argc, argv); }

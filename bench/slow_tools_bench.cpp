// How long people wait on a real Mac, where each of the system's tools takes its time, with eight network services:
// xvfb-run build/bench/slow_tools_bench [MILLISECONDS FOR EACH TOOL]. With 60 of them it has to take at most 0.8 s to
// connect, and 1 s to quit.

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTest>
#include <cstdio>

#include "../tests/journeys/driven_program.h"
#include "../tests/system/simulated_mac.h"

static void measure(const char *name, const DrivenProgram &program, const std::function<void()> &action) {
  const auto calls = [&] { return program.outside("mac-calls.jsonl").count('\n'); };
  const qsizetype before = calls();
  QElapsedTimer time;
  time.start();
  action();
  std::printf("%-10s %5lld ms, %lld calls of tools\n", name, time.elapsed(), qlonglong(calls() - before));
}

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  const int delay = argc > 1 ? atoi(argv[1]) : 60;
  DrivenProgram program;
  program.giveProfile({{"appSettingProps", {{"minimizeOnExit", false}}}});
  Json services = Json::array();
  for (int number = 0; number < 8; ++number)
    services.push_back(macService(qPrintable(QStringLiteral("LAN %1").arg(number)), number, {{"up", number == 0}}));
  program.changeMac({{"delay", delay}, {"services", services}});
  program.open();
  QTest::qWait(10000);  // what a start brings with it is over by then

  measure("to connect", program, [&] {
    program.chooseInTray("Start");
    while (program.text("connection-status") != "Connected") QTest::qWait(5);
  });
  QTest::qWait(3000);
  measure("to quit", program, [&] {
    program.closeWindow();
    program.waitForEnd();
  });
}

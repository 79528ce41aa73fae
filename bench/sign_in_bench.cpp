// How long the program holds its window up from the press on "Log in" until the dashboard is whole, and when a hidden
// window comes back: no turn of its event loop may take more than 100 ms, and the window has to be back within 300.
// The best of all rounds counts, since other programs disturb. Without a graphics card, only the software renderer
// shows what the program itself takes:
//
//   QT_QUICK_BACKEND=software xvfb-run -s "-screen 0 1400x1000x24" build/bench/sign_in_bench [ROUNDS]

#include <QCoreApplication>
#include <QTest>
#include <cstdio>

#include "../tests/journeys/driven_program.h"

struct Figure {
  const char *name;
  DrivenProgram::Stall best{1e9, 1e9};

  void note(DrivenProgram &program) {
    QTest::qWait(3000);  // whatever a page brings with it has come by then
    const DrivenProgram::Stall stall = program.stall();
    best = {std::min(best.longest, stall.longest), std::min(best.busiest, stall.busiest)};
  }
  void print() const {
    std::printf("%-13s %4.0f ms, %4.0f of them of the processor\n", name, best.longest, best.busiest);
  }
};

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  Figure signIn{"signing in"}, comingBack{"coming back"};
  for (int round = argc > 1 ? atoi(argv[1]) : 5; round > 0; --round) {
    DrivenProgram program(DrivenProgram::nobody);
    program.start();
    program.item("login-page");
    program.resize(1280, 820);
    QTest::qWait(1000);
    program.stall();
    program.signIn("secure@tarsil.test");
    program.item("tarsil-power-button");
    signIn.note(program);

    program.closeWindow();
    QTest::qWait(2000);
    program.stall();
    program.clickInDock();
    comingBack.note(program);
  }
  signIn.print();
  comingBack.print();
}

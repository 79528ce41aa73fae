// What the program costs while nobody looks: xvfb-run build/bench/rest_bench [SECONDS]. At rest it has to stay below
// 0.2 % of a processor, connected below 2 %, the system's tools that it starts included; and below 45 MB of memory.

#include <unistd.h>

#include <QCoreApplication>
#include <QTest>
#include <cstdio>

#include "../tests/journeys/driven_program.h"

static double processorSeconds(qint64 process) {
  QFile stat(QStringLiteral("/proc/%1/stat").arg(process));
  if (!stat.open(QFile::ReadOnly)) qFatal("the program ended");
  const QList<QByteArray> fields = stat.readAll().split(')').constLast().split(' ');
  double ticks = 0;
  for (int field = 12; field <= 15; ++field) ticks += fields[field].toDouble();  // its own, and of ended children
  return ticks / sysconf(_SC_CLK_TCK);
}

// What it has written, and so shares with nobody. The libraries that stand in for a graphics card don't count.
static double megabytes(qint64 process) {
  QFile mappings(QStringLiteral("/proc/%1/smaps").arg(process));
  if (!mappings.open(QFile::ReadOnly)) qFatal("the program ended");
  double kilobytes = 0;
  bool counts = true;
  for (const QByteArray &line : mappings.readAll().split('\n')) {
    if (line.left(line.indexOf(' ')).contains('-'))  // another mapping
      counts = !line.contains("/libLLVM") && !line.contains("/swrast_dri") && !line.contains("/libz3");
    if (counts && line.startsWith("Anonymous:")) kilobytes += line.simplified().split(' ')[1].toDouble();
  }
  return kilobytes / 1024;
}

static void measure(const char *name, const DrivenProgram &program, int seconds) {
  QTest::qWait(10000);  // what a start or a new connection brings with it is over by then
  const double before = processorSeconds(program.processId());
  QTest::qWait(seconds * 1000);
  const double used = processorSeconds(program.processId()) - before;
  std::printf("%-10s %5.2f %% of a processor, %.1f MB\n", name, used / seconds * 100, megabytes(program.processId()));
}

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  const int seconds = argc > 1 ? atoi(argv[1]) : 60;
  DrivenProgram program;
  program.giveProfile({{"appSettingProps", {{"showTrayTitle", true}}}});
  program.start();
  program.item("tarsil-power-button");
  program.closeWindow();
  measure("at rest", program, seconds);
  program.chooseInTray("Start");
  measure("connected", program, seconds);
  program.chooseInTray("Stop");
}

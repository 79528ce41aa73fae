// How long the program takes to its first frames, beside an empty window. It needs a screen:
// xvfb-run build/bench/startup_bench

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <cstdio>

constexpr int rounds = 15;

// Milliseconds from the start of the process to its end.
double lifeOf(const QStringList &command, const QString &firstFrame) {
  QProcess process;
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("QT_PLUGIN_PATH", BENCH_PLUGINS);
  // Qt loads this plugin when the program starts; what follows a colon, as in "first_frame:show",
  // reaches it as its argument.
  environment.insert("QT_QPA_GENERIC_PLUGINS", firstFrame);
  process.setProcessEnvironment(environment);
  process.setStandardOutputFile(QProcess::nullDevice());
  process.setStandardErrorFile(QProcess::nullDevice());

  QElapsedTimer time;
  time.start();
  process.start(command.constFirst(), command.mid(1));
  // The plugin ends the process with code 0 at the first frame, so another code means that it
  // ended in some other way. waitForFinished() gives up after 30 seconds.
  if (!process.waitForFinished() || process.exitCode() != 0) qFatal("%s failed", qPrintable(command.constFirst()));
  return time.nsecsElapsed() / 1e6;
}

double median(QList<double> values) {
  std::sort(values.begin(), values.end());
  // With 15 values this is index 7, the eighth in order. The list must not be empty.
  return values[values.size() / 2];
}

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  // Without this variable the benchmark hands its own path to the launcher and returns the
  // launcher's exit code. execute() waits, so the directory lasts as long as that run.
  if (!qEnvironmentVariableIsSet("TARSIL_SANDBOX")) {  // the world around the program isn't measured
    const QTemporaryDir directory;
    return QProcess::execute(SANDBOX_LAUNCH, {BUILD_DIRECTORY, directory.path(), application.applicationFilePath()});
  }
  const QStringList program{qEnvironmentVariable("TARSIL_SANDBOX") + "/Tarsil"};

  QList<double> empty, splash, home;
  // Sixteen rounds for 15 values of each kind, as round 0 is dropped.
  for (int round = 0; round <= rounds; ++round) {
    const double times[] = {lifeOf({EMPTY_WINDOW}, "first_frame"), lifeOf(program, "first_frame:show"),
                            lifeOf(program, "first_frame")};
    if (round == 0) continue;  // fills the caches
    empty.append(times[0]);
    splash.append(times[1]);
    home.append(times[2]);
  }

  const double base = median(empty);
  std::printf("empty window  %6.0f ms\n", base);
  std::printf("splash        %6.0f ms  %.2f times (at most 1.5)\n", median(splash), median(splash) / base);
  std::printf("home          %6.0f ms  %.2f times (at most 2.5)\n", median(home), median(home) / base);
}

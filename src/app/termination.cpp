#include "termination.h"

#include <fcntl.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QSocketNotifier>
#include <csignal>
#include <tuple>

static int wakeUp[2];

void quitWhenTerminated() {
  if (pipe(wakeUp) != 0) return;
  for (const int end : wakeUp) fcntl(end, F_SETFD, FD_CLOEXEC);
  auto *terminated = new QSocketNotifier(wakeUp[0], QSocketNotifier::Read, qApp);
  QObject::connect(terminated, &QSocketNotifier::activated, qApp, [] {
    char signal;
    if (read(wakeUp[0], &signal, 1) == 1) QCoreApplication::quit();
  });
  // It may come at any moment, so nothing more than this is allowed in it.
  const auto wake = [](int) { std::ignore = write(wakeUp[1], "", 1); };
  for (const int signal : {SIGTERM, SIGINT, SIGHUP})
    if (std::signal(signal, wake) == SIG_IGN) std::signal(signal, SIG_IGN);  // as whoever started it wants
}

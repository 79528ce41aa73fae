/*
 * Sets a proxy on a simulated Mac with two network services, then lets a timer check and repair it
 * every five seconds while the event loop runs. The processor time used meanwhile, by this process
 * and by children that have ended and been waited for, is divided by the number of checks and by
 * the time passed.
 */
#include <sys/resource.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTcpServer>
#include <QTimer>
#include <iostream>

#include "../tests/foundation/result_of.h"
#include "../tests/system/simulated_mac.h"
#include "proxy_repair.h"

// What it costs to guard the system proxy, the tools that are started for it included: system_bench [SECONDS]. It has
// to stay below one percent of one processor.

using namespace std::chrono_literals;

double processorSeconds() {
  double seconds = 0;
  for (const auto who : {RUSAGE_SELF, RUSAGE_CHILDREN}) {
    rusage usage;
    getrusage(who, &usage);
    for (const timeval &time : {usage.ru_utime, usage.ru_stime}) seconds += time.tv_sec + time.tv_usec / 1e6;
  }
  return seconds;
}

int main(int argc, char **argv) {
  QCoreApplication application(argc, argv);
  const int seconds = argc > 1 ? atoi(argv[1]) : 300;
  const SimulatedMac mac({macService("Wi-Fi", 0), macService("USB 10/100/1000 LAN", 1)});
  SystemProxy proxy(mac.tools(), mac.path("changes.json"));
  QTcpServer listener;
  listener.listen(QHostAddress::LocalHost);
  const int port = listener.serverPort();
  if (!resultOf(proxy.start(port, {"localhost"})).success) return 1;

  int checks = 0;
  QTimer guard;
  guard.callOnTimeout([&] {
    ++checks;
    // Proxy and port are parameters, not captures: the closure is gone once the call returns,
    // while a suspended coroutine keeps its parameters.
    detach([](SystemProxy &proxy, int port) -> QCoro::Task<> {
      if (!(co_await checkAndRepair(proxy, port, {"localhost"}, {})).inspection.success) std::cerr << "not set\n";
    }(proxy, port));
  });
  guard.start(5s);
  // The extra second leaves time for the last check: 300 seconds give 60 of them, the last one at
  // the very end.
  QTimer::singleShot(std::chrono::seconds(seconds) + 1s, &application, &QCoreApplication::quit);

  QElapsedTimer time;
  time.start();
  const double before = processorSeconds();
  application.exec();
  const double used = processorSeconds() - before;
  // The elapsed time is in milliseconds: 1.5 s used in 301,000 ms make about 0.5 %, and 25 ms for
  // each of 60 checks.
  std::cout << checks << " checks: " << used / checks * 1000 << " ms each, " << used / time.elapsed() * 100'000
            << " % of one processor\n";
}

#include "mac_termination.h"

#include <QtGlobal>

#ifdef Q_OS_MACOS
#include <QCoreApplication>
#include <QEvent>

#include "objective_c.h"

namespace {

bool isMacWaiting = false;

unsigned long answerLater(id, SEL, id) {
  constexpr unsigned long terminateLater = 2;
  isMacWaiting = true;
  QCoreApplication::postEvent(qApp, new QEvent(QEvent::Quit));
  return terminateLater;
}

}  // namespace

// Qt's own answer is whether somebody has accepted the event at once. While the system waits, its event loop runs in a
// mode that Qt's timers, sockets and posted events take part in.
void letMacWaitForExit() { answerSystem("applicationShouldTerminate:", &answerLater); }

void tellMacThatWeStay() {
  if (!std::exchange(isMacWaiting, false)) return;
  send<void>(send<id>("NSApplication", "sharedApplication"),
             "replyToApplicationShouldTerminate:", static_cast<signed char>(0));
}
#else
void letMacWaitForExit() {}
void tellMacThatWeStay() {}
#endif

#include "mac_termination.h"

#include <QtGlobal>

#ifdef Q_OS_MACOS
#include <QCoreApplication>
#include <QEvent>

#include "objective_c.h"

namespace {

bool isMacWaiting = false;

id application() { return send<id>(reinterpret_cast<id>(objc_getClass("NSApplication")), "sharedApplication"); }

unsigned long answerLater(id, SEL, id) {
  constexpr unsigned long terminateLater = 2;
  isMacWaiting = true;
  QCoreApplication::postEvent(qApp, new QEvent(QEvent::Quit));
  return terminateLater;
}

}  // namespace

// Qt's own answer is whether somebody has accepted the event at once.
void letMacWaitForExit() {
  const id delegate = send<id>(application(), "delegate");
  const Method question =
      class_getInstanceMethod(object_getClass(delegate), sel_registerName("applicationShouldTerminate:"));
  method_setImplementation(question, reinterpret_cast<IMP>(&answerLater));
}

void tellMacThatWeStay() {
  if (!std::exchange(isMacWaiting, false)) return;
  send<void>(application(), "replyToApplicationShouldTerminate:", static_cast<signed char>(0));
}
#else
void letMacWaitForExit() {}
void tellMacThatWeStay() {}
#endif

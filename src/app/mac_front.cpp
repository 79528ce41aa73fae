#include "mac_front.h"

#include <QtGlobal>

#ifdef Q_OS_MACOS
#include "objective_c.h"

void bringMacToFront() {
  const id program = send<id>("NSApplication", "sharedApplication");
  send<void>(program, "unhide:", id());
  send<void>(program, "activateIgnoringOtherApps:", static_cast<signed char>(1));
}
#else
void bringMacToFront() {}
#endif

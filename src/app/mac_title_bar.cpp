#include "mac_title_bar.h"

#include <QtGlobal>

#ifdef Q_OS_MACOS
#include <QWindow>

#include "objective_c.h"

void hideMacTitleBar(QWindow &window) {
  constexpr long titleHidden = 1;
  constexpr unsigned long fullSizeContentView = 1 << 15;

  const id native = send<id>(reinterpret_cast<id>(window.winId()), "window");
  send<void>(native, "setTitlebarAppearsTransparent:", static_cast<signed char>(1));
  send<void>(native, "setTitleVisibility:", titleHidden);
  send<void>(native, "setStyleMask:", send<unsigned long>(native, "styleMask") | fullSizeContentView);
}
#else
void hideMacTitleBar(QWindow &) {}
#endif

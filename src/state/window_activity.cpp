/*
 * Derives from the window's state whether it is shown and whether it is in use. Every signal that
 * follow connects leads to look, which reads the whole state afresh, so the order of the signals
 * doesn't matter.
 */
#include "window_activity.h"

#include <QGuiApplication>

WindowActivity::WindowActivity()
    : shownProvider([this] { return visibleProvider.read() && !minimisedProvider.read(); }),
      activeProvider([this] { return shownProvider.read() && focusedProvider.read(); }) {}

void WindowActivity::follow(QWindow *window) {
  m_window = window;
  connect(window, &QWindow::visibleChanged, this, &WindowActivity::look);
  connect(window, &QWindow::windowStateChanged, this, &WindowActivity::look);
  // The focus of another window of this program counts if it belongs to this one.
  connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, &WindowActivity::look);
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, &WindowActivity::look);
  // The signals tell only of later changes, so the present state is read once here.
  look();
}

void WindowActivity::look() {
  changeTogether([this] {
    // The pointer becomes null when the window is destroyed; all three values are then false.
    visibleProvider.set(m_window && m_window->isVisible());
    minimisedProvider.set(m_window && m_window->windowStates().testFlag(Qt::WindowMinimized));
    focusedProvider.set(m_window && m_window->isActive() && qGuiApp->applicationState() == Qt::ApplicationActive);
  });
}

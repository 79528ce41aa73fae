#pragma once

#include <QPointer>
#include <QWindow>

#include "provider.h"

// Knows whether the user is looking at the main window. Pages, polling and popups follow it.
class WindowActivity : public QObject {
  Q_OBJECT
 public:
  // A test sets the values itself instead.
  void follow(QWindow *window);

  Provider<bool> visibleProvider;
  Provider<bool> minimisedProvider;
  Provider<bool> focusedProvider;

  Computed<bool> shownProvider;   // on the screen, perhaps behind others
  Computed<bool> activeProvider;  // and in use

  WindowActivity();

 private:
  void look();

  QPointer<QWindow> m_window;
};

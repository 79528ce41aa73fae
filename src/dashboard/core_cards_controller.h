#pragma once

#include <QQmlEngine>

#include "app_state.h"
#include "busy_mark.h"

class CoreControllers;
class Dialogs;
class ToastHost;
class WindowActivity;

// Whether the core runs, and the memory that it takes together with the program.
class CoreCardsController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool connected READ connected NOTIFY changed)
  Q_PROPERTY(bool connecting READ connecting NOTIFY changed)
  Q_PROPERTY(QString memory READ memory NOTIFY changed)
  // The memory is measured only while somebody looks.
  Q_PROPERTY(bool shown MEMBER m_shown WRITE setShown NOTIFY changed)

 public:
  CoreCardsController(AppState &state, CoreControllers &core, const WindowActivity &window, Dialogs &dialogs,
                      ToastHost &toasts);

  bool connected() const { return m_state.coreStatusProvider.read() == CoreStatus::connected; }
  bool connecting() const;
  QString memory() const;
  void setShown(bool shown);

  Q_INVOKABLE void confirmCoreRestart();
  Q_INVOKABLE void freeMemory();

 signals:
  void changed();

 private:
  QCoro::Task<> askAndRestart();
  void measureIfSeen();

  AppState &m_state;
  CoreControllers &m_core;
  const WindowActivity &m_window;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  bool m_shown = false;
  BusyMark m_restarting{[this] { emit changed(); }};
  Existence m_exists;
};

#pragma once

#include "serial_task_queue.h"

// Whether the system starts the program when its user signs in. A change is carried out whole or not at all. All
// failures are AutoLaunchExceptions.
class LaunchAtLoginController {
 public:
  // The system's own side; both may throw.
  struct LoginItem {
    std::function<bool()> isEnabled;
    std::function<void(bool enabled)> setEnabled;
  };
  using Persist = std::function<QCoro::Task<>(bool enabled)>;

  explicit LaunchAtLoginController(LoginItem item) : m_item(std::move(item)) {}

  QCoro::Task<bool> read();

  // Changes the system's setting, looks whether it did change, and keeps the new value; if a step fails, everything
  // goes back to what it was.
  QCoro::Task<> change(bool enabled, Persist persist);

 private:
  QCoro::Task<bool> readNow();
  QCoro::Task<> runChange(bool enabled, Persist persist);
  QCoro::Task<> takeSteps(bool enabled, Persist persist);
  void rollBack(bool previous) const;

  LoginItem m_item;
  Existence m_exists;
  SerialTaskQueue m_queue;
};

// What the user reads about an AutoLaunchException.
QString launchFailureText(const QString &code);

// On a Mac that is a property list in the user's home, which names the program.
LaunchAtLoginController::LoginItem launchAgent(QString home, QString executable);

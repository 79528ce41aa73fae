#include "foreground_action_queue.h"

#include "app_log.h"

void ForegroundActionQueue::enqueue(const QObject *owner, std::function<void()> action) {
  m_waiting.insert(owner, {owner, std::move(action)});
}

void ForegroundActionQueue::setWindowActive(bool active) {
  if (change(m_windowActive, active)) emit changed();
}

void ForegroundActionQueue::setSuspended(bool offline) {
  if (change(m_suspended, offline)) emit changed();
}

void ForegroundActionQueue::setNetworkAvailable(bool available) {
  ++m_networkChangeCount;
  change(m_networkAvailable, available);
  emit changed();
}

// Tells whether that opened or closed it.
bool ForegroundActionQueue::change(bool &condition, bool value) {
  const bool wasOpen = isOpen();
  condition = value;
  if (wasOpen && !isOpen()) ++m_closeCount;
  if (isOpen()) runWaiting();
  return isOpen() != wasOpen;
}

void ForegroundActionQueue::runWaiting() {
  std::exchange(m_opening, {}).succeed();
  for (const auto &[key, waiting] : std::exchange(m_waiting, {})) {
    if (!waiting.owner) continue;
    try {
      waiting.action();
    } catch (const std::exception &failure) {
      appLog(QStringLiteral("an action that waited for the foreground failed: ") + failure.what(), LogLevel::warning);
    }
  }
}

#include "memory_poller.h"

#include <unistd.h>

#ifdef Q_OS_MACOS
#include <mach/mach.h>
#endif

#include "read_file.h"

// Bytes that this process has in memory.
static qint64 ownMemory() {
#ifdef Q_OS_MACOS
  mach_task_basic_info info{};
  mach_msg_type_number_t size = MACH_TASK_BASIC_INFO_COUNT;
  task_info(mach_task_self(), MACH_TASK_BASIC_INFO, task_info_t(&info), &size);
  return qint64(info.resident_size);
#else
  return readFile("/proc/self/statm").value_or("").split(' ').value(1).toLongLong() * sysconf(_SC_PAGESIZE);
#endif
}

MemoryPoller::MemoryPoller(const LiveState &state, const CoreApi &api, std::chrono::milliseconds pause)
    : m_state(state), m_api(api) {
  m_pause.setSingleShot(true);
  m_pause.setInterval(pause);
  m_pause.callOnTimeout(this, [this] { detach(measure()); });
}

void MemoryPoller::setActive(bool active) {
  if (active == m_active) return;
  m_active = active;
  m_pause.stop();
  m_current = m_polling.begin();
  if (active) detach(measure());
}

QCoro::Task<> MemoryPoller::measure() {
  const Wanted current = m_current;
  try {
    qint64 bytes = ownMemory();
    if (m_state.coreStatusProvider.read() == CoreStatus::connected)
      bytes += co_await whileWanted(current, m_api.getMemory());
    memoryUsage.set(bytes);
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("updateMemory error: ") + failure.what(), coreErrorLogLevel(std::current_exception()));
  }
  m_pause.start();
}

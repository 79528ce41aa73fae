#pragma once

#include "core_api.h"
#include "live_state.h"

// The memory that program and core use together, measured again and again for as long as somebody looks at it.
class MemoryPoller : public QObject {
  Q_OBJECT
 public:
  MemoryPoller(const LiveState &state, const CoreApi &api, std::chrono::milliseconds pause = std::chrono::seconds(2));

  Provider<qint64> memoryUsage;

  void setActive(bool active);

 private:
  QCoro::Task<> measure();

  const LiveState &m_state;
  const CoreApi &m_api;
  QTimer m_pause;
  bool m_active = false;
  StillWanted m_polling;
  Wanted m_current;
};

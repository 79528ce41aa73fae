#pragma once

#include <chrono>

#include "proxy_controller.h"

// Connects without a click, for those who have set that.
class StartupConnection {
 public:
  StartupConnection(const ProxyController::Tools &tools, ProxyController &proxies,
                    std::chrono::milliseconds testTime = std::chrono::seconds(8));

  // Measures the latency of the node in use first, unless it has just been measured. Ends quietly if somebody changes
  // mode, node or connection meanwhile.
  QCoro::Task<> connectWhenTested(bool isTested);

 private:
  QCoro::Task<> testNode();

  const ProxyController::Tools m_tools;
  AppState &m_state;
  ProxyController &m_proxies;
  const std::chrono::milliseconds m_testTime;
  Existence m_exists;
};

#pragma once

#include "waiting.h"

struct AppState;
class CoreApi;
class ProxyController;
class SetupActionController;

enum class ChainProxyOutcome { done, unreachable, refused, broken };

// Lets the traffic leave through a proxy of the user's own, or no longer. One that doesn't work is given up again; if
// that fails too, the outcome is `broken`.
class ChainProxySwitch {
 public:
  struct Tools {
    AppState &state;
    const CoreApi &api;
    SetupActionController &connection;
    ProxyController &proxies;
  };
  explicit ChainProxySwitch(const Tools &tools) : m_tools(tools), m_state(tools.state) {}

  // Without a name, none is used.
  QCoro::Task<ChainProxyOutcome> use(std::optional<QString> name);

 private:
  QCoro::Task<ChainProxyOutcome> useInTurn(std::optional<QString> name);
  QCoro::Task<> apply(std::optional<QString> name, bool wasConnected);
  QCoro::Task<bool> isReachable();

  const Tools m_tools;
  AppState &m_state;
  Existence m_exists;
};

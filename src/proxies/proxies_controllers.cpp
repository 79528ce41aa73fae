#include "proxies_controllers.h"

#include "backend_controllers.h"
#include "backend_nodes.h"
#include "core_controllers.h"
#include "mode_switch.h"
#include "node_selector_controller.h"
#include "proxy_controller.h"

// Each is made of those before it.
struct ProxiesControllers::Parts {
  Parts(AppState &state, const AppController &app, ProfileList &profiles, Preferences &preferences,
        CoreControllers &core, BackendControllers &backend, Dialogs &dialogs, ToastHost &toasts,
        const ProxiesSurroundings &surroundings)
      : nodes(state, app, {backend.api, backend.gateway}),
        tools{state, profiles, core.api, core.groups, core.connection, nodes, toasts},
        controller(tools),
        modes(tools, controller, preferences),
        selector(state, nodes, controller, dialogs, toasts, surroundings) {}

  BackendNodes nodes;
  const ProxyController::Tools tools;
  ProxyController controller;
  ModeSwitch modes;
  NodeSelectorController selector;
};

ProxiesControllers::ProxiesControllers(AppState &state, const AppController &app, ProfileList &profiles,
                                       Preferences &preferences, CoreControllers &core, BackendControllers &backend,
                                       Dialogs &dialogs, ToastHost &toasts, ProxiesSurroundings surroundings)
    : m_parts(std::make_unique<Parts>(state, app, profiles, preferences, core, backend, dialogs, toasts, surroundings)),
      nodes(m_parts->nodes),
      controller(m_parts->controller),
      modes(m_parts->modes),
      selector(m_parts->selector) {}

ProxiesControllers::~ProxiesControllers() = default;

#include "proxies_controllers.h"

#include "backend_controllers.h"
#include "backend_nodes.h"
#include "core_controllers.h"
#include "node_selector_controller.h"
#include "proxy_controller.h"

// Each is made of those before it.
struct ProxiesControllers::Parts {
  Parts(AppState &state, const AppController &app, ProfileList &profiles, CoreControllers &core,
        BackendControllers &backend, Dialogs &dialogs, ToastHost &toasts, const ProxiesSurroundings &surroundings)
      : nodes(state, app, {backend.api, backend.gateway}),
        controller({state, profiles, core.api, core.groups, core.connection, nodes, toasts}),
        selector(state, nodes, controller, dialogs, toasts, surroundings) {}

  BackendNodes nodes;
  ProxyController controller;
  NodeSelectorController selector;
};

ProxiesControllers::ProxiesControllers(AppState &state, const AppController &app, ProfileList &profiles,
                                       CoreControllers &core, BackendControllers &backend, Dialogs &dialogs,
                                       ToastHost &toasts, ProxiesSurroundings surroundings)
    : m_parts(std::make_unique<Parts>(state, app, profiles, core, backend, dialogs, toasts, surroundings)),
      nodes(m_parts->nodes),
      controller(m_parts->controller),
      selector(m_parts->selector) {}

ProxiesControllers::~ProxiesControllers() = default;

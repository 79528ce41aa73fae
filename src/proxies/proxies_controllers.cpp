#include "proxies_controllers.h"

#include "backend_controllers.h"
#include "backend_nodes.h"
#include "core_controllers.h"
#include "login_routing.h"
#include "mode_switch.h"
#include "node_map_controller.h"
#include "node_selector_controller.h"
#include "node_status_controller.h"
#include "proxy_controller.h"

// Each is made of those before it.
struct ProxiesControllers::Parts {
  Parts(AppState &state, const AppController &app, ProfileList &profiles, Preferences &preferences,
        CoreControllers &core, BackendControllers &backend, const ForegroundActionQueue &foreground, Dialogs &dialogs,
        ToastHost &toasts, const ProxiesSurroundings &surroundings)
      : nodes(state, app, {backend.api, backend.gateway}),
        tools{state, profiles, core.api, core.groups, core.connection, nodes, toasts},
        controller(tools),
        modes(tools, controller, preferences),
        routing(tools, controller, modes, preferences, surroundings.defaultTestUrl),
        listTools{state, nodes, controller, toasts, surroundings},
        selector(listTools, dialogs),
        current(state),
        dashboardMap(state, nodes, current, PageLabel::dashboard, NodeMapController::Members::all),
        map(state, nodes, current, PageLabel::proxies, NodeMapController::Members::nodes),
        status(listTools, current, map, foreground) {}

  BackendNodes nodes;
  const ProxyController::Tools tools;
  ProxyController controller;
  ModeSwitch modes;
  LoginRouting routing;
  const NodeListController::Tools listTools;
  NodeSelectorController selector;
  CurrentGroup current;
  NodeMapController dashboardMap;
  NodeMapController map;
  NodeStatusController status;
};

ProxiesControllers::ProxiesControllers(AppState &state, const AppController &app, ProfileList &profiles,
                                       Preferences &preferences, CoreControllers &core, BackendControllers &backend,
                                       const ForegroundActionQueue &foreground, Dialogs &dialogs, ToastHost &toasts,
                                       ProxiesSurroundings surroundings)
    : m_parts(std::make_unique<Parts>(state, app, profiles, preferences, core, backend, foreground, dialogs, toasts,
                                      surroundings)),
      nodes(m_parts->nodes),
      controller(m_parts->controller),
      modes(m_parts->modes),
      routing(m_parts->routing),
      selector(m_parts->selector),
      current(m_parts->current),
      status(m_parts->status),
      dashboardMap(m_parts->dashboardMap) {}

ProxiesControllers::~ProxiesControllers() = default;

/*
 * Builds the objects behind the nodes' pages and keeps an eye on the node in use. Parts owns them,
 * and the public references of ProxiesControllers point into it. Another node in use or a change
 * of isStartProvider leads to measureNode(), while a timer and the window's visibility lead to
 * checkNode(). If the traffic no longer leads to a node, keepNode() tries findNode() and, failing
 * that, requests the end of the connection.
 */
#include "proxies_controllers.h"

#include "app_state.h"
#include "backend_controllers.h"
#include "backend_nodes.h"
#include "connection.h"
#include "core_controllers.h"
#include "login_routing.h"
#include "mode_switch.h"
#include "node_map_controller.h"
#include "node_selector_controller.h"
#include "node_status_controller.h"
#include "proxy_controller.h"
#include "services.h"
#include "toast_host.h"
#include "window_activity.h"

using namespace std::chrono_literals;

// Each is made of those before it.
struct ProxiesControllers::Parts {
  Parts(const Services &services, ProfileList &profiles, CoreControllers &core, BackendControllers &backend,
        const ProxiesSurroundings &surroundings)
      : toasts(services.toasts),
        window(services.window),
        nodes(services.state, services.app, {backend.api, backend.gateway}),
        tools{services.state,  profiles, core.api,        core.groups,
              core.connection, nodes,    services.toasts, services.foreground},
        controller(tools),
        modes(tools, controller, services.preferences),
        routing(tools, controller, modes, services.preferences, surroundings.defaultTestUrl),
        listTools{services.state, nodes, controller, services.toasts, surroundings},
        current(services.state, core.connection, controller),
        selector(listTools, current, services.dialogs),
        dashboardMap(services.state, nodes, current, PageLabel::dashboard, NodeMapController::Members::all),
        map(services.state, nodes, current, PageLabel::proxies, NodeMapController::Members::nodes),
        status(listTools, current, map, services) {}

  // Members are initialised in the order in which they are declared, whatever the constructor's
  // list says, and destroyed in reverse. Moving one up, such as current above controller, would
  // hand it a reference to something not yet built.
  ToastHost &toasts;
  WindowActivity &window;
  BackendNodes nodes;
  const ProxyController::Tools tools;
  ProxyController controller;
  ModeSwitch modes;
  LoginRouting routing;
  const NodeListController::Tools listTools;
  CurrentGroup current;
  NodeSelectorController selector;
  NodeMapController dashboardMap;
  NodeMapController map;
  NodeStatusController status;
  QTimer pulse;
  // Until this runs out, checkNode() leaves a node alone unless its last test failed. It starts
  // out expired, so the first check tests at once.
  QDeadlineTimer latencyHolds;
};

// The references can be bound to the parts because m_parts is declared before them in the class.
ProxiesControllers::ProxiesControllers(const Services &services, ProfileList &profiles, CoreControllers &core,
                                       BackendControllers &backend, ProxiesSurroundings surroundings)
    : m_parts(std::make_unique<Parts>(services, profiles, core, backend, surroundings)),
      nodes(m_parts->nodes),
      controller(m_parts->controller),
      modes(m_parts->modes),
      routing(m_parts->routing),
      selector(m_parts->selector),
      current(m_parts->current),
      status(m_parts->status),
      dashboardMap(m_parts->dashboardMap) {
  current.usedProvider.listen(this, [this](const auto &, const auto &) {
    detach(keepNode());
    measureNode();
  });
  services.state.isStartProvider.listen(this, [this](bool, bool) { measureNode(); });
  connect(&m_parts->pulse, &QTimer::timeout, this, &ProxiesControllers::checkNode);
  m_parts->pulse.start(10s);
  // Who opens it because nothing loads would read how fast the node was.
  m_parts->window.shownProvider.listen(this, [this](bool, bool) {
    // A default deadline has already expired, so the check doesn't wait for the rest of the 55
    // seconds. When the window disappears, checkNode() returns early.
    m_parts->latencyHolds = {};
    checkNode();
  });
}

// Defined here because the unique_ptr needs the complete Parts to delete it, and the header only
// declares that type.
ProxiesControllers::~ProxiesControllers() = default;

QCoro::Task<> ProxiesControllers::keepNode() {
  const AppState &state = m_parts->tools.state;
  // The order matters: findNode() may open a dialog, so it is reached only while started and
  // without a node.
  if (!state.isStartProvider.read() || current.leadsToNode() || co_await findNode()) co_return;
  // Read again, since the state may have changed while findNode() was suspended.
  if (state.isStartProvider.read()) co_await m_parts->tools.connection.requestConnection(false);
}

void ProxiesControllers::measureNode() {
  const AppState &state = m_parts->tools.state;
  const SelectedProxyState node = current.usedProvider.read();
  const QString testUrl = node.testUrl.value_or(QString());
  // No result counts as -1, the same as a failed one, so both are tested; a delay of 0 or more is
  // left as it is.
  if (state.isStartProvider.read() && state.delayOf(node.proxyName, testUrl).value_or(-1) < 0)
    detach(controller.testProxyDelay(node.proxyName, testUrl));
}

void ProxiesControllers::checkNode() {
  const AppState &state = m_parts->tools.state;
  // Nothing is tested while nobody can see the result.
  if (!state.isStartProvider.read() || !m_parts->window.shownProvider.read()) return;
  const SelectedProxyState node = current.usedProvider.read();
  // Unlike in measureNode(), a missing result counts as 0 here, so it isn't taken for a dead node
  // and waits for the deadline.
  const QString testUrl = node.testUrl.value_or(QString());
  // A dead one may answer at any moment, as once its user has signed in to the Wi-Fi of a café.
  const bool isDead = state.delayOf(node.proxyName, testUrl).value_or(0) < 0;
  if (!isDead && !m_parts->latencyHolds.hasExpired()) return;
  // With a timer of 10 seconds, a working node is tested at about every sixth tick, when 55
  // seconds have surely passed, and a dead one at each tick.
  m_parts->latencyHolds.setRemainingTime(55s);
  detach(controller.checkProxyDelay(node.proxyName, testUrl));
}

QCoro::Task<bool> ProxiesControllers::findNode() {
  // takeAnyNode() may come back without a node, so the question is asked again below.
  if (!current.leadsToNode()) co_await routing.takeAnyNode();
  if (current.leadsToNode()) co_return true;
  m_parts->toasts.showNow(qtTrId("chooseNodeFirst"));
  // The dialog runs on its own and isn't awaited: the caller gets false at once, even if the user
  // then chooses a node.
  selector.openNodeSelectorDialog();
  co_return false;
}

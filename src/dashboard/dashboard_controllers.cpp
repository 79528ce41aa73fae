#include "dashboard_controllers.h"

#include "core_cards_controller.h"
#include "core_controllers.h"
#include "core_logs_page_controller.h"
#include "dashboard_controller.h"
#include "mode_actions.h"
#include "plan_controller.h"
#include "proxies_controllers.h"
#include "requests_page_controller.h"

struct DashboardControllers::Parts {
  DashboardController dashboard;
  ModeActions modes;
  PlanController plan;
  CoreCardsController core;
  RequestsPageController requests;
  CoreLogsPageController logs;
};

DashboardControllers::DashboardControllers(AppState &state, CoreControllers &core, ProxiesControllers &proxies,
                                           SystemActionNotifier &system, const WindowActivity &window, Dialogs &dialogs,
                                           ToastHost &toasts, DashboardSurroundings surroundings)
    : m_parts(new Parts{.dashboard{state, core.connection, proxies},
                        .modes{state, proxies.modes, system, dialogs},
                        .plan{state, toasts, surroundings.refreshSubscription, surroundings.offersPlans},
                        .core{state, core, window, dialogs, toasts},
                        .requests{state.requestsProvider},
                        .logs{state.logsProvider, dialogs, toasts, surroundings.exportLogs}}),
      m_map(proxies.dashboardMap) {}

DashboardControllers::~DashboardControllers() = default;

void DashboardControllers::retranslate() {
  emit m_parts->dashboard.changed();
  m_parts->requests.describeAnew();
}

DashboardController *DashboardControllers::dashboard() const { return &m_parts->dashboard; }
ModeActions *DashboardControllers::modes() const { return &m_parts->modes; }
PlanController *DashboardControllers::plan() const { return &m_parts->plan; }
CoreCardsController *DashboardControllers::core() const { return &m_parts->core; }
RequestsPageController *DashboardControllers::requests() const { return &m_parts->requests; }
CoreLogsPageController *DashboardControllers::logs() const { return &m_parts->logs; }

#include "dashboard_controllers.h"

#include "app_state.h"
#include "backend_controllers.h"
#include "core_cards_controller.h"
#include "core_controllers.h"
#include "core_logs_page_controller.h"
#include "dashboard_controller.h"
#include "mode_actions.h"
#include "plan_controller.h"
#include "proxies_controllers.h"
#include "records/app_settings.h"
#include "requests_page_controller.h"
#include "services.h"
#include "system_controllers.h"
#include "system_proxy_controller.h"

struct DashboardControllers::Parts {
  DashboardController dashboard;
  ModeActions modes;
  PlanController plan;
  CoreCardsController core;
  RequestsPageController requests;
  CoreLogsPageController logs;
};

DashboardControllers::DashboardControllers(const Services &services, const DashboardSources &sources,
                                           DashboardSurroundings surroundings)
    : m_parts(new Parts{
          .dashboard{services.state, sources.core.connection, sources.proxies, services.foreground,
                     sources.system.proxyController.isPendingProvider, sources.system.proxyController.obstacleProvider},
          .modes{services.state, sources.proxies.modes, sources.system.actions, services.dialogs},
          .plan{services.state, services.toasts, surroundings.refreshSubscription, surroundings.offersPlans},
          .core{services.state, sources.core, services.window, services.dialogs, services.toasts},
          .requests{services.state.requestsProvider},
          .logs{services.state.logsProvider, services.dialogs, services.toasts, surroundings.exportLogs}}),
      m_sources(sources) {
  services.state.appSettingProvider.listen(&AppSettingProps::locale, &m_parts->requests,
                                           [this](const auto &, const auto &) { m_parts->requests.describeAnew(); });
}

DashboardControllers::~DashboardControllers() = default;

DashboardController *DashboardControllers::dashboard() const { return &m_parts->dashboard; }
ModeActions *DashboardControllers::modes() const { return &m_parts->modes; }
NodeMapController *DashboardControllers::map() const { return &m_sources.proxies.dashboardMap; }
ApiStatusController *DashboardControllers::apiStatus() const { return &m_sources.backend.status; }
PlanController *DashboardControllers::plan() const { return &m_parts->plan; }
CoreCardsController *DashboardControllers::core() const { return &m_parts->core; }
RequestsPageController *DashboardControllers::requests() const { return &m_parts->requests; }
CoreLogsPageController *DashboardControllers::logs() const { return &m_parts->logs; }

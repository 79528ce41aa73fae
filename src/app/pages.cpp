#include "core_logs_page_controller.h"
#include "node_status_controller.h"
#include "program.h"
#include "requests_page_controller.h"
#include "saved_rules_controller.h"
#include "toolbox_controller.h"

// Every page of the program. Its line here adds a page: the label, the view, and the properties that the view requires.
// Its entry in the navigation comes with it.
QList<Page> Program::pages() {
  return {
      {PageLabel::dashboard,
       "Tarsil/Dashboard/DashboardPage.qml",
       {{"controllers", QVariant::fromValue(&m_dashboard)}}},
      {PageLabel::profiles, "Tarsil/Commerce/PlanCatalogPage.qml", {{"controllers", QVariant::fromValue(&m_commerce)}}},
      {PageLabel::orders, "Tarsil/Commerce/OrderCentreView.qml", {{"controllers", QVariant::fromValue(&m_commerce)}}},
      {PageLabel::traffic, "Tarsil/Commerce/TrafficUsagePage.qml", {{"controllers", QVariant::fromValue(&m_commerce)}}},
      {PageLabel::invite, "Tarsil/Commerce/InviteRewardsPage.qml", {{"controllers", QVariant::fromValue(&m_commerce)}}},
      {PageLabel::proxies, "Tarsil/Proxies/NodeStatusView.qml", {{"status", QVariant::fromValue(&m_proxies.status)}}},
      {PageLabel::connections,
       "Tarsil/Settings/SavedRulesPage.qml",
       {{"rules", QVariant::fromValue(m_settings.rules())}}},
      {PageLabel::tools,
       "Tarsil/AccountCentre/AccountCentrePage.qml",
       {{"controllers", QVariant::fromValue(&m_accountCentre)}}},
      {PageLabel::resources,
       "Tarsil/Settings/AdvancedSettingsPage.qml",
       {{"controllers", QVariant::fromValue(&m_settings)}},
       m_settings.pages()},
      {PageLabel::practicalTools,
       "Tarsil/Tools/ToolboxPage.qml",
       {{"toolbox", QVariant::fromValue(m_tools.toolbox())}}},
      {PageLabel::requests,
       "Tarsil/Dashboard/RequestsPage.qml",
       {{"records", QVariant::fromValue(m_dashboard.requests())}}},
      {PageLabel::logs, "Tarsil/Dashboard/CoreLogsPage.qml", {{"records", QVariant::fromValue(m_dashboard.logs())}}},
  };
}

#include "account_header_controller.h"
#include "api_status_controller.h"
#include "core_logs_page_controller.h"
#include "node_status_controller.h"
#include "program.h"
#include "requests_page_controller.h"

// Every page of the program. Its line here adds a page: the label, the view, and the properties that the view requires.
// Its entry in the navigation comes with it.
QList<Page> Program::pages() {
  return {
      {PageLabel::dashboard,
       "Tarsil/App/HomePage.qml",
       {{"settings", QVariant::fromValue(&m_settings)},
        {"apiStatus", QVariant::fromValue(&m_backend.status)},
        {"account", QVariant::fromValue(m_account.header())},
        {"controllers", QVariant::fromValue(&m_dashboard)}}},
      {PageLabel::proxies, "Tarsil/Proxies/NodeStatusView.qml", {{"status", QVariant::fromValue(&m_proxies.status)}}},
      {PageLabel::requests,
       "Tarsil/Dashboard/RequestsPage.qml",
       {{"records", QVariant::fromValue(m_dashboard.requests())}}},
      {PageLabel::logs, "Tarsil/Dashboard/CoreLogsPage.qml", {{"records", QVariant::fromValue(m_dashboard.logs())}}},
  };
}

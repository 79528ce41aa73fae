/*
 * Sends the user's choice of a tool to where it opens and supplies the lists of websites. Speed
 * tests and popular apps are dialogs that get this object and work with it directly; the other
 * four tools are left to controllers of their own. The lists are put together at each read, from
 * names fixed here and addresses taken over from the deployment.
 */
#include "toolbox_controller.h"

#include "chain_proxy_dialog_controller.h"
#include "dialogs.h"
#include "ip_lookup_dialog_controller.h"
#include "preferred_ip_page_controller.h"
#include "services.h"
#include "streaming_unlock_page_controller.h"
#include "web_links.h"

ToolboxController::ToolboxController(const Services &services, const Deployment::Tools &addresses, const Tools &tools)
    : m_dialogs(services.dialogs),
      m_links(services.links),
      m_speedTests(addresses.speedTests),
      m_apps(addresses.apps),
      m_tools(tools) {}

void ToolboxController::openPracticalTool(PracticalToolType type) {
  const QVariantMap properties{{"toolbox", QVariant::fromValue(this)}};
  switch (type) {
    case PracticalToolType::speedTest:
      m_dialogs.open("Tarsil/Tools/SpeedTestServicesDialog.qml", properties);
      return;
    case PracticalToolType::cloudflare:
      return m_tools.preferredIp.open();
    case PracticalToolType::ipLookup:
      return m_tools.ipLookup.open();
    case PracticalToolType::streaming:
      return m_tools.streaming.open();
    case PracticalToolType::chainProxy:
      return m_tools.chainProxy.openChainProxyDialog();
    case PracticalToolType::popularApps:
      m_dialogs.open("Tarsil/Tools/PopularAppsDialog.qml", properties);
      return;
  }
}

// The address is taken by value: openLink returns while the user is still being asked, and a
// reference could then point to a string that is gone.
QCoro::Task<> ToolboxController::askAndOpen(QString address) { co_await m_links.confirmAndOpen(address); }

// As many as the operator has addresses for.
QVariantList ToolboxController::speedTests() const {
  const QList<std::pair<QString, QString>> known{
      {"Speedtest", "Ookla"}, {"Google Fiber", "Google Fiber"}, {"FAST.com", "Netflix"}};
  QVariantList entries;
  // Name and address belong together by position, so both lists must keep the same order. Two
  // addresses give the first two entries and leave out "FAST.com"; a fourth address would be
  // ignored.
  for (qsizetype i = 0; i < std::min(known.size(), m_speedTests.size()); ++i)
    entries.append(QVariantMap{{"name", known[i].first}, {"provider", known[i].second}, {"address", m_speedTests[i]}});
  return entries;
}

QVariantList ToolboxController::apps() const {
  const QList<std::pair<QString, QString>> known{{"Telegram", "telegram"}, {"X", "x"},
                                                 {"YouTube", "youtube"},   {"Netflix", "netflix"},
                                                 {"ChatGPT", "openAi"},    {"Cloudflare Speed", "cloudflare"}};
  QVariantList entries;
  // Paired by position as well: four addresses end the list with Netflix, and a name put in the
  // middle would shift all addresses after it.
  for (qsizetype i = 0; i < std::min(known.size(), m_apps.size()); ++i)
    entries.append(QVariantMap{{"name", known[i].first}, {"brand", known[i].second}, {"address", m_apps[i]}});
  return entries;
}

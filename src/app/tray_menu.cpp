#include "tray_menu.h"

#include "app_state.h"
#include "records/app_settings.h"

#include "clipboard.h"
#include "failure_as.h"
#include "failures.h"
#include "proxy_groups.h"
#include "system_action_notifier.h"
#include "toast_host.h"

QList<TrayItem> TrayMenu::items() const {
  const TrayState state = m_state.trayStateProvider.read();
  const QString proxyCommand = QStringLiteral("export all_proxy=http://127.0.0.1:%1").arg(state.port);
  const bool isRunning = m_state.isRunningRequestedProvider.read();
  const TrayItem line;

  QList<TrayItem> items{{qtTrId("show"), m_program.showWindow},
                        {qtTrId(isRunning ? "stop" : "start"), m_program.toggleConnection},
                        {qtTrId("speedStatistics"), [this] { toggleTitle(); }, state.showTrayTitle}};
  for (const QList<TrayItem> &section : {modes(state), groups(state), connectionSwitches(state)})
    if (!section.isEmpty()) items << line << section;
  items << line << TrayItem{qtTrId("autoLaunch"), [this] { detach(toggleLaunchAtLogin()); }, state.autoLaunch}
        << TrayItem{qtTrId("copyEnvVar"), [=] { Clipboard::copy(proxyCommand); }} << line
        << TrayItem{qtTrId("exit"), m_program.exit};
  return items;
}

QList<TrayItem> TrayMenu::modes(const TrayState &state) const {
  QList<TrayItem> items;
  for (const Mode mode : {Mode::rule, Mode::global, Mode::direct})
    items.append(
        {qtTrId(nameOf(mode).toUtf8().constData()), [=, this] { m_program.switchMode(mode); }, mode == state.mode});
  return items;
}

QList<TrayItem> TrayMenu::groups(const TrayState &state) const {
  QList<TrayItem> items;
  for (const Group &group : state.groups) {
    const Group *known = findGroupByName(m_state.groupsProvider.read(), group.name);
    const QString chosen = m_program.isChoiceRefused(group.name) ? QString() : state.selectedMap.value(group.name);
    const QString selected = known ? effectiveGroupMember(*known, chosen) : QString();
    TrayItem item{group.name};
    for (const Proxy &proxy : group.all)
      item.items.append({proxy.name,
                         [this, group = group.name, name = proxy.name] { m_program.selectProxy(group, name); },
                         proxy.name == selected});
    items.append(item);
  }
  return items;
}

// They only mean something while there is a connection.
QList<TrayItem> TrayMenu::connectionSwitches(const TrayState &state) const {
  if (!state.isStart) return {};
  return {{qtTrId("tun"), [this] { m_system.toggleTun(); }, state.tunEnable},
          {qtTrId("systemProxy"), [this] { m_system.toggleSystemProxy(); }, state.systemProxy}};
}

void TrayMenu::toggleTitle() const {
  m_state.appSettingProvider.update(
      [](AppSettingProps &settings) { settings.showTrayTitle = !settings.showTrayTitle; });
}

QCoro::Task<> TrayMenu::toggleLaunchAtLogin() const {
  const auto toggled = co_await whileWanted(m_exists, outcomeOf(m_system.toggleLaunchAtLogin()));
  if (!toggled.failure) co_return;
  const auto *refusal = failureAs<AutoLaunchException>(toggled.failure);
  m_toasts.tell(launchFailureText(refusal ? refusal->code() : QString()));
}

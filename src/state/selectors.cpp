#include "selectors.h"

#include "proxy_groups.h"
#include "records/settings.h"
#include "settings_defaults.h"
#include "typed_text.h"

namespace {

ViewMode viewModeOf(double width) {
  if (width <= 600) return ViewMode::mobile;
  if (width <= 840) return ViewMode::laptop;
  return ViewMode::desktop;
}

QStringList effectiveBypassList(const QStringList &entries) {
  QStringList domains;
  for (const QString &entry : entries) {
    // The Mac gives them back without the spaces around them, which older versions let in.
    const QString domain = asciiDomain(entry.trimmed());
    if (domain.startsWith("+."))  // a domain and all its hosts, as only the core writes it
      domains += {domain.mid(2), '*' + domain.mid(1)};
    else
      domains += domain;
  }
  domains.removeAll("172.2*");  // older versions wrote it for the twenties, and it catches public addresses
  domains += localBypassDomains();
  domains.removeDuplicates();
  return domains;
}

std::optional<Profile> findProfile(const QList<Profile> &profiles, const std::optional<qint64> &id) {
  const auto found =
      std::find_if(profiles.begin(), profiles.end(), [&](const Profile &profile) { return profile.id == id; });
  return found == profiles.end() ? std::nullopt : std::optional(*found);
}

// Most lists have nothing to take out, and are then shared instead of copied.
QList<Proxy> withoutChoice(const QList<Proxy> &members) {
  const auto isPlain = [](const Proxy &member) { return !member.now && !isChainProxyGroupName(member.name); };
  if (std::all_of(members.begin(), members.end(), isPlain)) return members;
  QList<Proxy> plain;
  plain.reserve(members.size());
  for (const Proxy &member : members)
    if (!isChainProxyGroupName(member.name)) plain.append({.name = member.name, .type = member.type});
  return plain;
}

QList<Group> withoutChoice(QList<Group> groups) {
  for (Group &group : groups) {
    group.now.reset();
    group.all = withoutChoice(group.all);
  }
  return groups;
}

QList<Group> groupsShownIn(Mode mode, QList<Group> groups) {
  if (mode == Mode::direct) return {};
  if (mode == Mode::rule)
    groups.removeIf([](const Group &group) { return group.hidden == true || group.name == "GLOBAL"; });
  return groups;
}

bool isDark(Brightness brightness) { return brightness == Brightness::dark; }

Traffic latest(const BoundedList<Traffic> &points) {
  const QList<Traffic> seconds = points.items();
  return seconds.isEmpty() ? Traffic() : seconds.last();
}

}  // namespace

Selectors::Selectors(const SettingsState &settings, const LiveState &live)
    : m_settings(settings),
      m_live(live),

      isStartProvider([this] { return m_live.runTimeProvider.read().has_value(); }),
      isRunningRequestedProvider([this] { return isStartProvider.read() || m_live.connectionPendingProvider.read(); }),
      suspendProvider([this] {
        const std::optional<QString> ssid = m_live.currentSSIDProvider.read();
        return ssid && m_settings.excludeSSIDsProvider.read().contains(*ssid);
      }),
      tunActiveProvider([this] { return m_settings.patchClashConfigProvider.read().tun.enable; }),
      proxyStateProvider([this] {
        const NetworkProps &network = m_settings.networkSettingProvider.read();
        return ProxyState{.isStart = isStartProvider.read() && !suspendProvider.read(),
                          .systemProxy = network.systemProxy,
                          .bypassDomain = effectiveBypassList(network.bypassDomain),
                          .port = m_settings.patchClashConfigProvider.read().mixedPort};
      }),
      updateParamsProvider([this] { return updateParamsOf(m_settings.patchClashConfigProvider.read()); }),

      profileProvider([this](qint64 id) { return findProfile(m_live.profilesProvider.read(), id); }),
      currentProfileProvider(
          [this] { return findProfile(m_live.profilesProvider.read(), m_settings.currentProfileIdProvider.read()); }),
      selectedMapProvider([this] { return currentProfileProvider.read().value_or(Profile()).selectedMap; }),
      groupsWithoutChoiceProvider([this] { return withoutChoice(m_live.groupsProvider.read()); }),
      currentGroupsStateProvider([this] {
        return groupsShownIn(m_settings.patchClashConfigProvider.read().mode, groupsWithoutChoiceProvider.read());
      }),
      realSelectedProxyStateProvider([this](const QString &name) {
        return resolveLeafProxy(name, m_live.groupsProvider.read(), selectedMapProvider.read());
      }),
      delayProvider([this](const std::pair<QString, QString> &node) { return delayOf(node.first, node.second); }),

      viewWidthProvider([this] { return m_live.viewSizeProvider.read().width(); }),
      viewModeProvider([this] { return viewModeOf(viewWidthProvider.read()); }),
      isMobileViewProvider([this] { return viewModeProvider.read() == ViewMode::mobile; }),
      overlayTopOffsetProvider([this] {
        const bool drawsTitleBar = m_live.versionProvider.read() > 10 && isMobileViewProvider.read();
        return drawsTitleBar ? 84.0 : 56.0;
      }),
      genColorSchemeProvider([this](Brightness brightness) {
        const ThemeProps &theme = m_settings.themeSettingProvider.read();
        return colorSchemeOf(theme.primaryColor.value_or(m_live.accentColorProvider.read()), theme.schemeVariant,
                             isDark(brightness));
      }),
      systemColorSchemeProvider([this](Brightness brightness) {
        const SchemeVariant variant = m_settings.themeSettingProvider.read().schemeVariant;
        return colorSchemeOf(m_live.accentColorProvider.read(), variant, isDark(brightness));
      }),
      trayStateProvider([this] {
        const PatchClashConfig &core = m_settings.patchClashConfigProvider.read();
        const AppSettingProps &app = m_settings.appSettingProvider.read();
        return TrayState{.mode = core.mode,
                         .port = core.mixedPort,
                         .autoLaunch = app.autoLaunch,
                         .systemProxy = m_settings.networkSettingProvider.read().systemProxy,
                         .tunEnable = core.tun.enable,
                         .isStart = isStartProvider.read(),
                         .locale = app.locale,
                         .brightness = m_live.systemBrightnessProvider.read(),
                         .groups = currentGroupsStateProvider.read(),
                         .selectedMap = selectedMapProvider.read(),
                         .showTrayTitle = app.showTrayTitle};
      }),
      trayTitleStateProvider([this] {
        return TrayTitleState{.traffic = latest(m_live.trafficsProvider.read()),
                              .showTrayTitle = m_settings.appSettingProvider.read().showTrayTitle};
      }),

      checkIpProvider([this] {
        const auto &cards = m_settings.appSettingProvider.read().dashboardWidgets;
        return std::tuple(m_live.initProvider.read(), m_live.checkIpNumProvider.read(),
                          cards.contains(DashboardWidget::networkDetection));
      }),
      needUpdateGroupsProvider([this] {
        return std::tuple(m_live.currentPageLabelProvider.read() == PageLabel::proxies, m_live.sortNumProvider.read(),
                          m_settings.proxiesStyleSettingProvider.read().sortType);
      }),
      autoSetSystemDnsStateProvider([this] {
        const bool authorized = m_live.authorizedTunEnableProvider.read() == TunAuthorizationState::authorized;
        return std::tuple(isStartProvider.read() && tunActiveProvider.read() && authorized,
                          m_settings.networkSettingProvider.read().autoSetSystemDns);
      }) {}

std::optional<int> Selectors::delayOf(const QString &name, const QString &testUrl) const {
  const SelectedProxyState leaf = resolveLeafProxy(name, m_live.groupsProvider.read(), selectedMapProvider.read());
  const QString url =
      firstNonBlankText({leaf.testUrl.value_or(QString()), testUrl, m_settings.appSettingProvider.read().testUrl});
  const DelayTable &delays = m_live.delayDataSourceProvider.read();
  const auto tests = delays.constFind(url);
  if (tests == delays.cend()) return {};
  const auto delay = tests->constFind(leaf.proxyName);
  return delay == tests->cend() ? std::nullopt : std::optional(*delay);
}

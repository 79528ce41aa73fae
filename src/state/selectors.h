#pragma once

#include "color_scheme.h"
#include "live_state.h"
#include "settings_state.h"

enum class ProxiesSortType;

// By the window's width: mobile up to 600, laptop up to 840, desktop above.
enum class ViewMode { mobile, laptop, desktop };

// What is computed from settings and live state, in the form in which somebody shows it or acts on it.
class Selectors {
  const SettingsState &m_settings;
  const LiveState &m_live;

 public:
  Selectors(const SettingsState &settings, const LiveState &live);

  // Connection
  Computed<bool> isStartProvider;
  Computed<bool> isRunningRequestedProvider;  // it runs, or is about to
  Computed<bool> suspendProvider;             // the user wants no connection on this Wi-Fi
  Computed<bool> tunActiveProvider;
  Computed<ProxyState> proxyStateProvider;
  Computed<UpdateParams> updateParamsProvider;

  // Profiles and nodes
  Family<qint64, Computed<std::optional<Profile>>> profileProvider;
  Computed<std::optional<Profile>> currentProfileProvider;
  Computed<OrderedMap<QString, QString>> selectedMapProvider;  // the member that the user chose in each group
  Computed<QList<Group>> groupsWithoutChoiceProvider;          // so that a choice builds no list anew
  Computed<QList<Group>> currentGroupsStateProvider;           // those of them that the mode shows
  Family<QString, Computed<SelectedProxyState>> realSelectedProxyStateProvider;  // by the name of a group or node
  // By the name of a group or node, and a test address; an empty one is the user's own.
  Family<std::pair<QString, QString>, Computed<std::optional<int>>> delayProvider;

  // Window
  Computed<double> viewWidthProvider;
  Computed<ViewMode> viewModeProvider;
  Computed<bool> isMobileViewProvider;
  Computed<double> overlayTopOffsetProvider;  // what toasts and padded lists leave free above them
  Family<Brightness, Computed<ColorScheme>> genColorSchemeProvider;
  Family<Brightness, Computed<ColorScheme>> systemColorSchemeProvider;  // leaves the user's own colour aside
  Computed<TrayState> trayStateProvider;
  Computed<TrayTitleState> trayTitleStateProvider;

  // Each change of these asks for something: to look up the public address, to fetch the groups, to set the DNS.
  Computed<std::tuple<bool, int, bool>> checkIpProvider;
  Computed<std::tuple<bool, int, ProxiesSortType>> needUpdateGroupsProvider;
  Computed<std::tuple<bool, bool>> autoSetSystemDnsStateProvider;

  // What delayProvider tells, for a list that would need a thousand of them.
  std::optional<int> delayOf(const QString &name, const QString &testUrl = {}) const;
};

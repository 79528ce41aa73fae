#include "login_routing.h"

#include "connection.h"
#include "failure_type.h"
#include "mode_switch.h"
#include "preferences.h"
#include "profile_list.h"
#include "toast_host.h"

LoginRouting::LoginRouting(const ProxyController::Tools &tools, ProxyController &proxies, const ModeSwitch &modes,
                           Preferences &preferences, const QString &testUrl)
    : m_tools(tools),
      m_state(tools.state),
      m_proxies(proxies),
      m_modes(modes),
      m_preferences(preferences),
      m_saved(preferences),
      m_hongKong(tools, proxies, testUrl),
      m_startup(tools, proxies) {
  m_state.currentProfileProvider.listen(this, [this](const auto &, const auto &) { save(); });
  m_state.patchClashConfigProvider.listen(&PatchClashConfig::mode, this, [this](auto, auto) { save(); });
  m_state.isStartProvider.listen(this, [this](bool, bool running) { m_connects = m_connects && !running; });
}

void LoginRouting::begin(bool allowAutoConnect) {
  m_run = m_runs.begin();
  m_connects = m_connects || allowAutoConnect;
  m_isRestoring = true;
  m_selections = m_proxies.selectionGeneration();
  m_mode = m_state.patchClashConfigProvider.read().mode;

  const Profile profile = m_state.currentProfileProvider.read().value_or(Profile());
  const Owner owner = ownerOf(profile);
  m_owner = m_saved.isBoundTo(owner.accountKey, profile) ? owner : Owner();
  diagEvent("auth.routing.started", {{"session_revision", m_state.sessionGenerationProvider.read()}, {"mode", m_mode}});
}

QCoro::Task<> LoginRouting::finish(std::optional<Profile> profile) {
  const Wanted run = m_run;
  const Profile current = m_state.currentProfileProvider.read().value_or(Profile());
  const auto isSameProfile = [=, this, owner = ownerOf(current)] {
    return ownerOf(m_state.currentProfileProvider.read().value_or(Profile())) == owner;
  };
  Route route = Route::none;
  if (profile && ownerOf(*profile) == ownerOf(current)) {
    m_isRestoring = true;
    m_owner = ownerOf(current);
    if (!m_owner.accountKey.isEmpty()) detach(tellIfFailed(m_saved.bindTo(m_owner.accountKey, current)));
    const Wanted wanted = [=, this] {
      return run() && isSameProfile() && m_tools.connection.isCoreConnected() && !hasUserChosen();
    };
    route = co_await whileWanted(run, findRoute(wanted));
  }
  m_isRestoring = false;
  if (route != Route::none || hasUserChosen()) save();
  if (route != Route::none && std::exchange(m_connects, false))
    detach(m_startup.connectWhenTested(route == Route::found));
}

QCoro::Task<LoginRouting::Route> LoginRouting::findRoute(Wanted wanted) {
  using enum HongKongSelectionResult;
  const auto show = [this](const char *notice) { m_tools.toasts.showNow(qtTrId(notice)); };
  try {
    if (!m_tools.connection.isCoreConnected()) throw std::runtime_error("login_routing_core_unavailable");
    const bool isRestored = co_await whileWanted(wanted, restoreRouting(wanted));
    const auto result = isRestored ? selected : co_await m_hongKong.chooseHongKongNode(wanted);
    diagEvent("auth.routing.completed", {{"mode", m_mode}, {"result", result}});
    if (result == selected) co_return isRestored ? Route::restored : Route::found;
    if (result == unavailable) show("hongKongNodesUnavailable");
    if (result == failed) show("hongKongSelectionFailed");
  } catch (const std::exception &failure) {
    diagEvent("auth.routing.failed", {{"error_type", failureType(failure)}});
    show("hongKongSelectionFailed");
  } catch (const SupersededRequest &) {
  }
  co_return Route::none;
}

// Tells whether that leads to a node.
QCoro::Task<bool> LoginRouting::restoreRouting(Wanted wanted) {
  throwIfUnwanted(wanted);
  const std::optional<SavedRouting> saved = m_saved.read(m_owner.accountKey);
  const bool isUsable = saved && isSavedRoutingUsable(*saved, m_state.groupsProvider.read(),
                                                      m_tools.connection.appliedMatchExit().value_or(QString()));
  co_await whileWanted(wanted, applyRouting(saved.value_or(SavedRouting()), wanted));
  if (isUsable) diagEvent("auth.routing.restored", {{"mode", m_mode}});
  co_return isUsable;
}

QCoro::Task<> LoginRouting::applyRouting(const SavedRouting &routing, Wanted wanted) {
  Profile profile = *m_state.currentProfileProvider.read();
  const bool hasCoreAll = profile.selectedMap == routing.selectedMap && m_mode == routing.mode;
  profile.currentGroupName = routing.groupName.isEmpty() ? std::nullopt : std::optional(routing.groupName);
  profile.selectedMap = routing.selectedMap;
  m_mode = routing.mode;
  changeTogether([&] {
    detach(m_tools.profiles.putProfile(profile));
    m_state.patchClashConfigProvider.update([&](PatchClashConfig &settings) { settings.mode = routing.mode; });
  });
  // Who connects or disconnects ends an apply under way, but the choices must get there.
  while (!hasCoreAll) {
    const Wanted sameConnection = m_tools.connection.presentRequest();
    QCoro::Task<> applying = m_tools.connection.applyConfiguration({.force = true, .silent = true});
    const auto applied = co_await whileWanted(wanted, outcomeOf(std::move(applying)));
    if (!applied.failure || sameConnection()) co_return applied.get();
  }
}

QCoro::Task<> LoginRouting::leave() {
  m_run = m_runs.begin();
  m_isRestoring = false;
  m_connects = false;
  return m_preferences.pendingWrites();
}

LoginRouting::Owner LoginRouting::ownerOf(const Profile &profile) const {
  const auto session = m_state.sessionProvider.read();
  return {session ? localRoutingAccountKey(session->subscription) : QString(), profile.id, profile.url};
}

bool LoginRouting::hasUserChosen() const {
  return m_proxies.hasChosenSince(m_selections) || m_modes.wantedMode() != m_mode;
}

void LoginRouting::save() {
  const auto profile = m_state.currentProfileProvider.read();
  if (!profile || m_owner.accountKey.isEmpty() || ownerOf(*profile) != m_owner) return;
  if (m_isRestoring && !hasUserChosen()) return;
  detach(tellIfFailed(m_saved.write(m_owner.accountKey, {.mode = m_state.patchClashConfigProvider.read().mode,
                                                         .groupName = profile->currentGroupName.value_or(QString()),
                                                         .selectedMap = profile->selectedMap})));
}

QCoro::Task<> LoginRouting::tellIfFailed(QCoro::Task<> writing) {
  const auto written = co_await outcomeOf(std::move(writing));
  if (written.failure) diagEvent("auth.routing.save_failed", {{"error_type", failureType(written.failure)}});
}

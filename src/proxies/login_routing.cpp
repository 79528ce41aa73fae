/*
 * Gives an account its mode and nodes back after it signs in, and searches for a node if they are
 * of no use. begin() opens a search and notes where the user's choices stand; finish() restores or
 * searches, ends the search and may connect; leave() breaks off. Changes to the profile or the
 * mode lead to save(), which writes them only for the account in m_owner, and during a restore
 * only if the user made a choice himself. m_mode is the mode this class reckons with, and any
 * other wanted mode counts as pressed by the user.
 */
#include "login_routing.h"

#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "group_members.h"
#include "mode_switch.h"
#include "preferences.h"
#include "profile_list.h"
#include "proxy_groups.h"
#include "toast_host.h"

LoginRouting::LoginRouting(const ProxyController::Tools &tools, ProxyController &proxies, ModeSwitch &modes,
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
  // Once the user has connected or disconnected, that is his to decide.
  const auto leaveToUser = [this](bool, bool) { m_connects = false; };
  m_state.connectionPendingProvider.listen(this, leaveToUser);
  m_state.isStartProvider.listen(this, leaveToUser);
}

void LoginRouting::begin(bool allowAutoConnect) {
  m_run = m_runs.begin();
  // A permission given by an earlier begin() isn't taken back by a later one without it.
  m_connects = m_connects || allowAutoConnect;
  m_isRestoring = true;
  // One that is still open is kept, since takeAnyNode() may be waiting for it.
  if (!m_search) m_search.emplace();
  // hasUserChosen() compares with these two, so they are taken before anything is restored.
  m_selections = m_proxies.selectionGeneration();
  m_mode = modeInUse();

  const Profile profile = m_state.currentProfileProvider.read().value_or(Profile());
  const Owner owner = ownerOf(profile);
  // Who changes his plan keeps what he has chosen.
  const bool hasNewPlan = !allowAutoConnect && !owner.accountKey.isEmpty() && owner.accountKey != m_owner.accountKey;
  if (const auto chosen = hasNewPlan ? m_saved.read(m_owner.accountKey) : std::nullopt)
    detach(tellIfFailed(m_saved.write(owner.accountKey, *chosen)));
  // If the profile isn't bound to this account, the owner stays empty and save() writes nothing
  // until finish() sets it.
  m_owner = m_saved.isBoundTo(owner.accountKey, profile) ? owner : Owner();
  diagEvent("auth.routing.started", {{"session_revision", m_state.sessionGenerationProvider.read()}, {"mode", m_mode}});
}

QCoro::Task<> LoginRouting::finish(std::optional<Profile> profile) {
  // A copy, because begin() or leave() can replace m_run during the waits below.
  const Wanted run = m_run;
  const Profile current = m_state.currentProfileProvider.read().value_or(Profile());
  const auto isSameProfile = [=, this, owner = ownerOf(current)] {
    return ownerOf(m_state.currentProfileProvider.read().value_or(Profile())) == owner;
  };
  Route route = Route::none;
  // A profile that is no longer the current one, or none at all, skips the restore, but the search
  // is still ended below.
  if (profile && ownerOf(*profile) == ownerOf(current)) {
    m_isRestoring = true;
    m_owner = ownerOf(current);
    if (!m_owner.accountKey.isEmpty()) detach(tellIfFailed(m_saved.bindTo(m_owner.accountKey, current)));
    // A pressed mode isn't among the reasons to stop: searchNode() goes on in the new mode.
    const Wanted wanted = [=, this] {
      return run() && isSameProfile() && m_tools.connection.isCoreConnected() &&
             !m_proxies.hasChosenSince(m_selections);
    };
    route = co_await whileWanted(run, findRoute(wanted));
  }
  // Before save(), which would otherwise refuse to write a route that the user didn't choose.
  m_isRestoring = false;
  endSearch();
  if (route != Route::none || hasUserChosen()) save();
  // Without a profile the exchange isn't reached, so the wish to connect is kept for a later
  // finish().
  const bool connects = profile && std::exchange(m_connects, false);
  if (connects && route != Route::none) detach(m_startup.connectWhenTested(route == Route::found));
}

// Waits on a copy of the shared result, as endSearch() empties m_search. The loop looks again,
// since another sign-in may have opened a new search by then.
QCoro::Task<> LoginRouting::takeAnyNode() {
  while (m_search) co_await whileWanted(m_exists, SharedResult<>(*m_search).join());
  const auto taken = co_await whileWanted(m_exists, outcomeOf(m_hongKong.chooseAutomaticGroup(m_exists)));
  if (taken.failure) diagEvent("auth.routing.failed", {{"error_type", failureType(taken.failure)}});
}

void LoginRouting::endSearch() {
  // Emptied before it succeeds, so that those who wake up don't find the same search again.
  if (const auto search = std::exchange(m_search, {})) search->succeed();
}

QCoro::Task<LoginRouting::Route> LoginRouting::findRoute(Wanted wanted) {
  using enum HongKongSelectionResult;
  const auto show = [this](const char *notice) { m_tools.toasts.showNow(qtTrId(notice)); };
  try {
    if (!m_tools.connection.isCoreConnected()) throw std::runtime_error("login_routing_core_unavailable");
    const bool isRestored = co_await whileWanted(wanted, restoreRouting(wanted));
    // A switch of the mode may still be under way, and the search needs to know which mode it ends
    // in.
    co_await whileWanted(wanted, followMode());
    // Bound to the run alone: if `wanted` no longer holds, the search can end by itself and report
    // that it was cancelled, which shows no notice.
    const auto result = isRestored ? selected : co_await whileWanted(m_run, searchNode(wanted));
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

// The same node in another mode.
static SavedRouting inMode(Mode mode, SavedRouting routing, const QList<Group> &groups, const QString &exit) {
  // The exchange sets the new mode and compares the old one. In direct mode the groups stay as
  // they were, for the way back.
  if (mode == std::exchange(routing.mode, mode) || mode == Mode::direct) return routing;
  const bool isGlobal = mode == Mode::global;
  routing.groupName = isGlobal ? "GLOBAL" : exit;
  // From rule to global, the choice of the exit group is carried over to GLOBAL; from global to
  // rule, that of GLOBAL to the exit group. If nothing can be inherited, the map stays as it is.
  const auto taken =
      inheritSelection(groups, routing.selectedMap, isGlobal ? exit : "GLOBAL", isGlobal ? "GLOBAL" : exit);
  if (taken)
    for (const auto &[group, member] : taken->selections) routing.selectedMap.insert(group, member);
  return routing;
}

// Whether all that the user has chosen on the way is still there. It holds also if it leads to no node, as DIRECT.
static bool isChoiceKept(const SavedRouting &routing, const QList<Group> &groups, const QString &exit) {
  const Group *group = routing.mode == Mode::global ? findGroupByName(groups, "GLOBAL")
                                                    : chooseRuleModeGroup(groups, exit, routing.groupName);
  // Follows the choices from group to group until one is a node. The number of steps is limited,
  // so that two groups that choose each other end after two steps with false.
  for (qsizetype steps = 0; group && steps < groups.size(); ++steps) {
    const Proxy *chosen = findGroupMember(*group, routing.selectedMap.value(group->name));
    // One that was fixed and is gone leaves the choice to the core.
    if (!chosen && isAutoTestGroupType(group->type)) return !group->all.isEmpty();
    if (!chosen || isSubscriptionInfo(chosen->name)) return false;
    if (!isGroupEntry(*chosen)) return true;
    group = findGroupByName(groups, chosen->name);
  }
  return false;
}

// Tells whether there is anything that the search for a node would only spoil.
QCoro::Task<bool> LoginRouting::restoreRouting(Wanted wanted) {
  throwIfUnwanted(wanted);
  // An account with nothing saved gets an empty routing, which is applied too: what the profile
  // held before doesn't remain.
  const std::optional<SavedRouting> saved = m_saved.read(m_owner.accountKey);
  const QList<Group> groups = m_state.groupsProvider.read();
  SavedRouting routing = saved.value_or(SavedRouting());
  const QString exit = exitWithNode(m_tools.connection.appliedMatchExit().value_or(QString()), groups,
                                    routing.groupName, routing.selectedMap);
  // Has to come before applyRouting(), which sets m_mode and with it what counts as pressed.
  if (hasPressedMode()) routing = inMode(m_modes.wantedMode(), routing, groups, exit);
  const bool isUsable = saved && (isSavedRoutingUsable(routing, groups, exit) || isChoiceKept(routing, groups, exit));
  co_await whileWanted(wanted, applyRouting(routing, wanted));
  if (isUsable) diagEvent("auth.routing.restored", {{"mode", m_mode}});
  co_return isUsable;
}

QCoro::Task<> LoginRouting::applyRouting(const SavedRouting &routing, Wanted wanted) {
  Profile profile = *m_state.currentProfileProvider.read();
  // Compared before the profile and the mode are changed below, as they would be equal afterwards.
  const bool hasCoreAll = profile.selectedMap == routing.selectedMap && modeInUse() == routing.mode;
  profile.currentGroupName = routing.groupName.isEmpty() ? std::nullopt : std::optional(routing.groupName);
  profile.selectedMap = routing.selectedMap;
  // Set before the settings change, because their listener calls save(), which compares the wanted
  // mode with this one.
  m_mode = routing.mode;
  changeTogether([&] {
    detach(m_tools.profiles.putProfile(profile));
    m_state.patchClashConfigProvider.update([&](PatchClashConfig &settings) { settings.mode = routing.mode; });
  });
  const auto apply = [this] { return m_tools.connection.applyConfiguration({.force = true, .silent = true}); };
  if (!hasCoreAll) co_await m_tools.connection.untilUndisturbed(wanted, apply);
}

// Who presses another mode meanwhile needs a node there.
QCoro::Task<HongKongSelectionResult> LoginRouting::searchNode(Wanted wanted) {
  // Direct mode needs no node, so the search ends there as cancelled.
  while (m_mode != Mode::direct) {
    const Wanted sameMode = [=, this] { return wanted() && !hasPressedMode(); };
    const auto result = co_await m_hongKong.chooseHongKongNode(sameMode);
    // Goes round again only if a pressed mode was the reason; any other result, or a run that is
    // over, is final.
    if (result != HongKongSelectionResult::cancelled || !wanted()) co_return result;
    co_await whileWanted(wanted, followMode());
  }
  co_return HongKongSelectionResult::cancelled;
}

// Lets a switch of the mode come to its end.
QCoro::Task<> LoginRouting::followMode() {
  // A failed switch is no failure here: the mode that is really in use is read afterwards.
  co_await whileWanted(m_run, outcomeOf(m_modes.switchOutboundMode(m_modes.wantedMode())));
  m_mode = modeInUse();
}

QCoro::Task<> LoginRouting::leave() {
  // A new run, so that a finish() still waiting on the old one no longer goes on for this account.
  m_run = m_runs.begin();
  m_isRestoring = false;
  m_connects = false;
  endSearch();
  return m_preferences.pendingWrites();
}

// Without a session the key is empty, which means that nothing is kept. The address counts as
// well: the same profile with another one has another owner.
LoginRouting::Owner LoginRouting::ownerOf(const Profile &profile) const {
  const auto session = m_state.sessionProvider.read();
  return {session ? localRoutingAccountKey(session->subscription) : QString(), profile.id, profile.url};
}

bool LoginRouting::hasPressedMode() const { return m_modes.wantedMode() != m_mode; }

void LoginRouting::save() {
  const auto profile = m_state.currentProfileProvider.read();
  if (!profile || m_owner.accountKey.isEmpty() || ownerOf(*profile) != m_owner) return;
  // While restoring, the profile may hold a half-restored state, which must not replace what is
  // saved.
  if (m_isRestoring && !hasUserChosen()) return;
  detach(tellIfFailed(m_saved.write(m_owner.accountKey, {.mode = modeInUse(),
                                                         .groupName = profile->currentGroupName.value_or(QString()),
                                                         .selectedMap = profile->selectedMap})));
}

// Callers detach this, so a failure is reported here and goes no further.
QCoro::Task<> LoginRouting::tellIfFailed(QCoro::Task<> writing) {
  const auto written = co_await outcomeOf(std::move(writing));
  if (written.failure) diagEvent("auth.routing.save_failed", {{"error_type", failureType(written.failure)}});
}

Mode LoginRouting::modeInUse() const { return m_state.patchClashConfigProvider.read().mode; }

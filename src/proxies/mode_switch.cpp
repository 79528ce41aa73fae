#include "mode_switch.h"

#include "app_state.h"
#include "records/app_settings.h"

#include "connection.h"
#include "core_groups.h"
#include "event_references.h"
#include "failure_type.h"
#include "in_place_switch.h"
#include "preferences.h"
#include "profile_list.h"
#include "selection_handover.h"
#include "selection_paths.h"
#include "toast_host.h"

// What the way into global mode chose. As long as it is chosen, the way back leaves rule mode as it was.
static const QString takenAlongKey = "proxy.taken_to_global_mode";

ModeSwitch::ModeSwitch(const ProxyController::Tools &tools, ProxyController &proxies, Preferences &preferences)
    : m_tools(tools), m_state(tools.state), m_proxies(proxies), m_preferences(preferences) {}

void ModeSwitch::requestOutboundModeChange(Mode target) { detach(switchAndTell(target)); }

QCoro::Task<> ModeSwitch::switchAndTell(Mode target) {
  const ModeSwitchResult result = co_await whileWanted(m_exists, switchOutboundMode(target));
  if (result == ModeSwitchResult::failed) m_tools.toasts.show(qtTrId("modeSwitchFailed"));
}

QCoro::Task<ModeSwitchResult> ModeSwitch::switchOutboundMode(Mode target) {
  if (m_pending && m_pending->target == target) co_return co_await m_pending->result.join();
  if (!m_pending && mode() == target) co_return ModeSwitchResult::unchanged;

  const Wanted latest = m_requests.begin();
  const auto result = m_pending.emplace(target).result;
  const auto ended = co_await outcomeOf(switchUntilDone(target, latest));
  if (latest()) m_pending.reset();
  result.settle(ended);
  co_return ended.get();
}

// Who connects or disconnects ends a switch under way, but still wants the mode that he has pressed.
QCoro::Task<ModeSwitchResult> ModeSwitch::switchUntilDone(Mode target, Wanted latest) {
  for (;;) {
    const Wanted sameConnection = m_tools.connection.presentRequest();
    const int selections = m_proxies.selectionGeneration();
    const ModeSwitchResult result = co_await switchOnce(target, latest);
    if (result != ModeSwitchResult::cancelled || !latest() || sameConnection()) co_return result;
    if (m_proxies.hasChosenSince(selections)) co_return result;
  }
}

QCoro::Task<ModeSwitchResult> ModeSwitch::switchOnce(Mode target, Wanted latest) {
  m_proxies.bumpRefreshCounters();
  const Mode from = mode();
  if (from == target) co_return ModeSwitchResult::unchanged;

  const bool hasOwnProxy = m_state.appSettingProvider.read().activeChainProxy().has_value();
  if (target == Mode::direct || (from == Mode::direct && target == Mode::rule && !hasOwnProxy)) {
    m_state.patchClashConfigProvider.update([=](PatchClashConfig &settings) { settings.mode = target; });
    co_return ModeSwitchResult::switched;
  }
  const auto task = [=, this] { return switchWithNode(target, latest); };
  try {
    co_return co_await m_proxies.queue.run(task);
  } catch (const SupersededRequest &) {
    co_return ModeSwitchResult::cancelled;
  } catch (const std::exception &failure) {
    diagEvent("proxy.mode_switch.failed",
              {{"to_mode", target}, {"error_type", failureType(failure)}, {"error", failure.what()}});
    co_return ModeSwitchResult::failed;
  }
}

QCoro::Task<ModeSwitchResult> ModeSwitch::switchWithNode(Mode target, Wanted latest) {
  throwIfUnwanted(latest);
  const auto refresh = [this] { return refreshGroups(); };
  co_await whileWanted(latest, m_tools.connection.configurationQueue.run(refresh));
  const SwitchAttempt attempt(m_state, m_tools.connection, m_proxies, &ProxyController::selectionGeneration, latest);
  if (attempt.mode == target) co_return ModeSwitchResult::unchanged;

  const Change change = changeFor(attempt, target);
  const bool isRunning = runs();
  Json fields{{"from_mode", attempt.mode},
              {"to_mode", target},
              {"chain_rebuild", attempt.ownProxy.has_value()},
              {"selection_inherited", change.inherited.has_value()},
              {"core_active", isRunning}};
  if (attempt.profile) fields["profile_id"] = attempt.profile->id;
  if (change.inherited) fields["node_ref"] = shortDigestRef(change.inherited->nodeName);
  diagEvent("proxy.mode_switch.started", fields);
  write(change, co_await whileWanted(m_exists, changeCore(attempt, change)));
  if (target == Mode::global)
    co_await whileWanted(m_exists, outcomeOf(m_preferences.write(takenAlongKey, change.selections())));
  if (isRunning) {
    const bool refreshed = co_await whileWanted(m_exists, m_proxies.refreshConnections(false, fields, "mode_switch"));
    fields["connection_refresh_succeeded"] = refreshed;
  }
  diagEvent("proxy.mode_switch.succeeded", fields);
  co_return ModeSwitchResult::switched;
}

bool ModeSwitch::runs() const { return m_tools.connection.isCoreConnected() && m_state.isStartProvider.read(); }

QCoro::Task<> ModeSwitch::refreshGroups() {
  if (!runs()) co_return;
  co_await whileWanted(m_exists, m_tools.groups.updateGroups());
  if (m_state.groupsProvider.read().isEmpty()) throw std::runtime_error("proxy_groups_unavailable");
}

ModeSwitch::Change ModeSwitch::changeFor(const SwitchAttempt &attempt, Mode target) const {
  Change change{.mode = target, .profile = attempt.profile};
  if (!attempt.profile) return change;
  const QList<Group> groups = m_state.groupsProvider.read();
  const SelectedMap &chosen = attempt.profile->selectedMap;
  const auto inherit = [&](const QString &from, const QString &to) {
    return inheritSelection(groups, chosen, from, to);
  };
  const QString exit = exitWithNode(attempt.matchExit.value_or(QString()), groups,
                                    attempt.profile->currentGroupName.value_or(QString()), chosen);
  std::optional<QString> shown;
  if (target == Mode::global) {
    shown = "GLOBAL";
    change.inherited = inherit(exit, "GLOBAL");
    if (!change.inherited) change.inherited = inherit("GLOBAL", "GLOBAL");  // it keeps its own node
  } else if (attempt.mode == Mode::global) {
    shown = exit;
    if (!isStillTakenAlong(chosen)) change.inherited = inherit("GLOBAL", exit);
  }
  change.profile = withInheritedSelections(*attempt.profile, groups, change.selections(), shown);
  return change;
}

bool ModeSwitch::isStillTakenAlong(const SelectedMap &chosen) const {
  const auto taken = m_preferences.read<SelectedMap>(takenAlongKey).value_or(SelectedMap());
  return !taken.isEmpty() && std::all_of(taken.begin(), taken.end(), [&](const auto &choice) {
    return chosen.value(choice.first) == choice.second;
  });
}

// A core without a connection gets it all with the next one.
QCoro::Task<UpdateParams> ModeSwitch::changeCore(const SwitchAttempt &attempt, const Change &change) {
  const bool needsNode = attempt.ownProxy && change.mode == Mode::global;
  if (needsNode && !change.inherited) throw std::runtime_error("chain_global_target_unavailable");
  if (!runs()) co_return settingsFor(change.mode);
  if (attempt.ownProxy) co_return co_await changeDocument(attempt, change);
  co_return co_await switchInPlace(m_tools, attempt, change.selections(), change.mode);
}

void ModeSwitch::write(const Change &change, const UpdateParams &inCore) {
  changeTogether([&] {
    if (change.profile) detach(m_tools.profiles.putProfile(*change.profile));
    m_state.patchClashConfigProvider.update([&](PatchClashConfig &settings) { settings.mode = change.mode; });
  });
  if (inCore == m_state.updateParamsProvider.read()) m_tools.connection.cancelCoreParamsFollowUp();
}

UpdateParams ModeSwitch::settingsFor(Mode mode) const {
  UpdateParams settings = m_state.updateParamsProvider.read();
  settings.mode = mode;
  return settings;
}

Mode ModeSwitch::mode() const { return m_state.patchClashConfigProvider.read().mode; }

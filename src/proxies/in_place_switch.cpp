/*
 * Moves the running core to other group members and another mode through requests to its API, as
 * one job of the configuration queue. On its way, change() notes what each group had and whether a
 * mode was sent. If it fails or is overtaken, restore() uses these notes to send back the former
 * mode first and then the members. Where even that fails, the whole configuration is applied anew,
 * and the caller still gets the first failure.
 */
#include "in_place_switch.h"

#include "app_state.h"
#include "connection.h"
#include "core_api.h"
#include "failure_type.h"
#include "proxy_groups.h"

namespace {

class InPlaceSwitch {
 public:
  InPlaceSwitch(const ProxyController::Tools &tools, const SwitchAttempt &attempt)
      : m_state(tools.state), m_api(tools.api), m_connection(tools.connection), m_attempt(attempt) {}

  QCoro::Task<UpdateParams> run(SelectedMap selections, Mode mode);

  // After a failure: whether the core has all of it back.
  bool isRestored() const { return m_isRestored; }

 private:
  QCoro::Task<UpdateParams> change(SelectedMap selections, Mode mode);
  QCoro::Task<> chooseMember(QString group, QString member);
  QCoro::Task<UpdateParams> sendMode(Mode mode);

  QCoro::Task<> restore();
  QCoro::Task<> restoreMode();
  QCoro::Task<> tryTo(QCoro::Task<> restoreOne);

  const AppState &m_state;
  const CoreApi &m_api;
  const SetupActionController &m_connection;
  const SwitchAttempt &m_attempt;

  QList<std::pair<QString, QString>> m_former;  // the members that groups had, as they were changed
  bool m_isModeSent = false;
  bool m_isRestored = true;
};

QCoro::Task<UpdateParams> InPlaceSwitch::run(SelectedMap selections, Mode mode) {
  // The failure is kept as a value, because a catch block can't co_await and restore() has to wait
  // for the core. get() hands it on afterwards.
  const auto changed = co_await outcomeOf(change(selections, mode));
  if (changed.failure) co_await restore();
  co_return changed.get();
}

QCoro::Task<UpdateParams> InPlaceSwitch::change(SelectedMap selections, Mode mode) {
  const Wanted current = [this] { return m_attempt.isCurrent() && m_attempt.isValid(); };
  throwIfUnwanted(current);
  // A document that was ahead of this may have changed them.
  const QList<Group> groups = m_state.groupsProvider.read();
  for (const auto &[name, member] : selections) {
    const Group *group = findGroupByName(groups, name);
    if (!group) throw std::runtime_error("proxy_selection_rejected");
    const QString former = liveChoiceOf(*group, m_attempt.profile->selectedMap);
    // A group that has the member already gets no request and no note, so restore() leaves it
    // alone.
    if (former == member) continue;
    // Noted before the request goes out: if the attempt is overtaken while the core answers, the
    // core may have taken the member already.
    m_former.append({name, former});
    co_await whileWanted(current, chooseMember(name, member));
  }
  // Settings that somebody changes while the core answers go to it as well.
  for (;;) {
    // Read before sending and compared after the answer. If they differ, the core has old settings
    // and the round is repeated.
    const UpdateParams settings = m_state.updateParamsProvider.read();
    m_isModeSent = true;
    const UpdateParams sent = co_await whileWanted(current, sendMode(mode));
    if (settings == m_state.updateParamsProvider.read()) co_return sent;
  }
}

QCoro::Task<> InPlaceSwitch::chooseMember(QString group, QString member) {
  const QString refusal = co_await m_api.changeProxy({.groupName = group, .proxyName = member});
  if (!refusal.isEmpty()) throw std::runtime_error("proxy_selection_rejected");
}

QCoro::Task<UpdateParams> InPlaceSwitch::sendMode(Mode mode) {
  UpdateParams settings = m_state.updateParamsProvider.read();
  settings.mode = mode;
  settings.tun.enable = m_connection.effectiveTunEnabled();
  const QString refusal = co_await m_api.updateConfig(settings);
  if (!refusal.isEmpty()) throw std::runtime_error("proxy_mode_update_rejected");
  co_return settings;
}

// Nothing is given back to another core, or for another profile: that has its own choices.
QCoro::Task<> InPlaceSwitch::restore() {
  // Asks for isValid() alone, not isCurrent(): an attempt that was overtaken still has to undo its
  // changes.
  if (m_isModeSent && m_attempt.isValid()) co_await tryTo(restoreMode());
  for (const auto &[group, member] : m_former)
    if (m_attempt.isValid() && !m_attempt.isChosenSince(group)) co_await tryTo(chooseMember(group, member));
}

// The program's own settings still hold the former mode, so this sends that one.
QCoro::Task<> InPlaceSwitch::restoreMode() { co_await sendMode(m_state.patchClashConfigProvider.read().mode); }

QCoro::Task<> InPlaceSwitch::tryTo(QCoro::Task<> restoreOne) {
  // Each failure is caught here, so the other groups still get their members back.
  const auto restored = co_await outcomeOf(std::move(restoreOne));
  if (!restored.failure) co_return;
  m_isRestored = false;
  diagEvent("proxy.mode_switch.restore_failed", failureFields(restored.failure));
}

}  // namespace

QCoro::Task<UpdateParams> switchInPlace(ProxyController::Tools tools, const SwitchAttempt &attempt,
                                        SelectedMap selections, Mode mode) {
  InPlaceSwitch inPlace(tools, attempt);
  const auto task = [&] { return inPlace.run(selections, mode); };
  const auto changed = co_await outcomeOf(tools.connection.configurationQueue.run(task));
  if (!inPlace.isRestored() && attempt.isValid())
    co_await outcomeOf(tools.connection.applyConfiguration({.force = true, .silent = true}));
  co_return changed.get();
}

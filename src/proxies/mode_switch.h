#pragma once

#include "proxy_controller.h"
#include "selection_paths.h"
#include "shared_result.h"

struct AppState;
class Preferences;
class SwitchAttempt;

enum class ModeSwitchResult { switched, unchanged, failed, cancelled };

// Changes the way that the traffic takes, and takes the node along. The latest press counts. The settings tell the mode
// once the core has it.
class ModeSwitch {
 public:
  ModeSwitch(const ProxyController::Tools &tools, ProxyController &proxies, Preferences &preferences);

  // A press on a mode. The user is told if he can't have it.
  void requestOutboundModeChange(Mode target);
  QCoro::Task<> switchAndTell(Mode target);  // the same, for who waits until it is over
  QCoro::Task<ModeSwitchResult> switchOutboundMode(Mode target);

  // The mode that was asked for last.
  Mode wantedMode() const { return m_pending ? m_pending->target : mode(); }

 private:
  struct Pending {
    Mode target;
    SharedResult<ModeSwitchResult> result;
  };
  struct Change {
    Mode mode;
    std::optional<Profile> profile;
    std::optional<SelectionInheritance> inherited;

    SelectedMap selections() const { return inherited ? inherited->selections : SelectedMap(); }
  };

  QCoro::Task<ModeSwitchResult> switchUntilDone(Mode target, Wanted latest);
  QCoro::Task<ModeSwitchResult> switchOnce(Mode target, Wanted latest);
  QCoro::Task<ModeSwitchResult> switchWithNode(Mode target, Wanted latest);

  // They give the settings that the core has then, or throw.
  QCoro::Task<UpdateParams> changeCore(const SwitchAttempt &attempt, const Change &change);
  QCoro::Task<UpdateParams> changeDocument(const SwitchAttempt &attempt, const Change &change);
  QCoro::Task<> applyDocument(const SwitchAttempt &attempt, const Change &change);

  QCoro::Task<> refreshGroups();
  Change changeFor(const SwitchAttempt &attempt, Mode target) const;
  bool isStillTakenAlong(const SelectedMap &chosen) const;
  void write(const Change &change, const UpdateParams &inCore);

  Mode mode() const;
  UpdateParams settingsFor(Mode mode) const;
  bool runs() const;  // a connection, on a core

  const ProxyController::Tools m_tools;
  AppState &m_state;
  ProxyController &m_proxies;
  Preferences &m_preferences;

  StillWanted m_requests;
  std::optional<Pending> m_pending;
  Existence m_exists;
};

#include "app_state.h"
#include "connection.h"
#include "failure_as.h"
#include "mode_switch.h"
#include "proxy_groups.h"
#include "switch_attempt.h"

// With a proxy of the user's own behind the node, another mode needs another document. The settings and the profile
// change only once the core has taken it over.

static bool leavesByOwnProxy(const QList<Group> &groups, Mode mode) {
  const Group *global = findGroupByName(groups, "GLOBAL");
  if (!global) return false;
  if (mode == Mode::global) return global->now == chainProxyName;
  return std::any_of(global->all.begin(), global->all.end(),
                     [](const Proxy &member) { return isChainProxyGroupName(member.name); });
}

QCoro::Task<UpdateParams> ModeSwitch::changeDocument(const SwitchAttempt &attempt, const Change &change) {
  const UpdateParams settings = settingsFor(change.mode);
  const auto applied = co_await whileWanted(m_exists, outcomeOf(applyDocument(attempt, change)));
  if (!applied.failure) co_return settings;
  const bool isRefused = failureAs<std::exception>(applied.failure);
  co_await whileWanted(m_exists, outcomeOf(m_tools.connection.bringCoreInStep(isRefused)));
  std::rethrow_exception(applied.failure);
}

QCoro::Task<> ModeSwitch::applyDocument(const SwitchAttempt &attempt, const Change &change) {
  // Forced, since the core may have this very document, but was told another mode since.
  co_await m_tools.connection.applyConfiguration(
      {.force = true, .silent = true, .profile = change.profile, .mode = change.mode});
  throwIfUnwanted([&attempt] { return attempt.isCurrent(); });
  if (!leavesByOwnProxy(m_state.groupsProvider.read(), change.mode))
    throw std::runtime_error("chain_rebuild_not_ready");
}

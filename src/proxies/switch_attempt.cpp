#include "switch_attempt.h"

#include "app_state.h"
#include "records/app_settings.h"

#include "connection.h"
#include "proxy_controller.h"

// True for as long as the function gives what it gives now.
template <class Read>
static Wanted whileSame(Read read) {
  return [read, before = read()] { return read() == before; };
}

SwitchAttempt::SwitchAttempt(const AppState &state, const SetupActionController &connection,
                             const ProxyController &proxies, Counter counter, Wanted wanted)
    : profile(state.currentProfileProvider.read()),
      mode(state.patchClashConfigProvider.read().mode),
      ownProxy(state.appSettingProvider.read().activeChainProxy()),
      matchExit(connection.appliedMatchExit()),
      m_proxies(&proxies),
      m_selections(proxies.selectionGeneration()),
      m_isWanted([wanted, sameConnection = connection.presentRequest()] { return wanted() && sameConnection(); }),
      m_isUnchanged(whileSame([&, counter] {
        return std::tuple(state.currentProfileProvider.read(), state.patchClashConfigProvider.read().mode,
                          state.appSettingProvider.read().activeChainProxy(), connection.appliedMatchExit(),
                          state.sessionGenerationProvider.read(), (proxies.*counter)());
      })),
      m_isSameAccount(whileSame([&] {
        const Profile current = state.currentProfileProvider.read().value_or(Profile());
        return std::tuple(current.id, current.url, current.lastUpdateDate, state.sessionGenerationProvider.read());
      })) {
  state.coreStatusProvider.listen(this, [this](auto, auto) { m_hasCoreChanged = true; });
}

bool SwitchAttempt::isChosenSince(const QString &group) const {
  return m_proxies->lastSelections().value(group).generation > m_selections;
}

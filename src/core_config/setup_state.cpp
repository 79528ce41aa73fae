#include "setup_state.h"

#include "app_state.h"
#include "profiles_dao.h"
#include "rules_dao.h"

PlainFields SetupState::fields() {
  static const auto list =
      plainFields(Field{"profileId", &SetupState::profileId}.id(),
                  Field{"profileLastUpdateDate", &SetupState::profileLastUpdateDate},
                  Field{"overwriteType", &SetupState::overwriteType}, Field{"rules", &SetupState::rules},
                  Field{"proxyGroups", &SetupState::proxyGroups}, Field{"addedRules", &SetupState::addedRules},
                  Field{"script", &SetupState::script}, Field{"overrideDns", &SetupState::overrideDns},
                  Field{"dns", &SetupState::dns});
  return list;
}
bool SetupState::operator==(const SetupState &) const = default;

QCoro::Task<SetupState> buildSetupState(const AppState &state, AppDatabase &database, std::optional<qint64> profileId) {
  SetupState setup{.profileId = profileId,
                   .overrideDns = state.overrideDnsProvider.read(),
                   .dns = state.patchClashConfigProvider.read().dns};
  if (!profileId) co_return setup;

  const std::optional<Profile> profile = state.profileProvider(*profileId).read();
  if (profile) {
    setup.overwriteType = profile->overwriteType;
    if (profile->lastUpdateDate) setup.profileLastUpdateDate = profile->lastUpdateDate->toMSecsSinceEpoch();
  }
  switch (setup.overwriteType) {
    case OverwriteType::standard:
      setup.addedRules = co_await RulesDao(database).effectiveRules(*profileId).read();
      break;
    case OverwriteType::custom:
      setup.rules = co_await RulesDao(database).customRules(*profileId).read();
      setup.proxyGroups = co_await ProxyGroupsDao(database).groupsOfProfile(*profileId).read();
      break;
    case OverwriteType::script:
      if (profile->scriptId) setup.script = co_await ScriptsDao(database).scriptById(*profile->scriptId).read();
      break;
  }
  co_return setup;
}

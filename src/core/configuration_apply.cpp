#include "configuration_apply.h"

#include <QFile>

#include "app_log.h"
#include "app_state.h"
#include "core_groups.h"
#include "core_inputs.h"
#include "failure_as.h"
#include "failure_type.h"
#include "failures.h"
#include "profile_list.h"
#include "time_limit.h"
#include "worker.h"

ConfigurationApply::ConfigurationApply(const ConnectionTools &tools, ApplyOptions options, bool runs,
                                       std::chrono::milliseconds limit)
    : m_tools(tools),
      m_options(std::move(options)),
      m_wanted(m_options.stillWanted),
      m_runs(runs),
      m_limit(limit),
      m_path(tools.paths.coreConfigFilePath()),
      m_profile(m_options.profile ? m_options.profile : tools.state.currentProfileProvider.read()),
      m_settings(tools.state.patchClashConfigProvider.read()) {
  m_settings.mode = m_options.mode.value_or(m_settings.mode);
}

QCoro::Task<ApplyOutcome> ConfigurationApply::run(Provider<AppliedConfiguration> &applied) {
  m_time.start();
  diagEvent("configuration.apply.started", {{"force", m_options.force},
                                            {"has_profile", m_profile.has_value()},
                                            {"tun_requested", m_settings.tun.enable},
                                            {"mode", m_settings.mode}});
  const auto passed = co_await outcomeOf(passStages(applied));
  if (passed.failure) {
    // What the core runs on stays, even if nobody wanted it in the end.
    if (m_file && !(m_coreAccepted && !m_wanted())) co_await rollBack();
    tellEnd(passed.failure);
  }
  co_return passed.get();
}

QCoro::Task<ApplyOutcome> ConfigurationApply::passStages(Provider<AppliedConfiguration> &applied) {
  if (!m_options.profile) co_await inStage("profile_refresh", [this] { return refreshProfile(); });
  appLog("setup ===> " + (m_profile ? displayLabel(*m_profile) : "null"));

  const bool coreHasRights = co_await inStage("tun_authorization", [this] { return authorizeTun(); });
  if (!coreHasRights) {
    diagEvent("configuration.apply.handoff", {{"has_profile", m_profile.has_value()},
                                              {"outcome", "core_restart_required"},
                                              {"elapsed_ms", m_time.elapsed()}});
    co_return ApplyOutcome::handoffToCoreRestart;
  }
  m_settings.tun.enable = m_settings.tun.enable && m_runs &&
                          m_tools.state.authorizedTunEnableProvider.read() == TunAuthorizationState::authorized;

  const SetupState setup = co_await inStage("setup_state", [this] { return readSetup(); });
  m_document = co_await inStage("profile_prepare", [this, &setup] { return makeDocument(setup); });

  const bool isNew =
      m_options.force || m_document.digest != applied.read().digest || setup.profileId != applied.read().profileId;
  if (isNew) {
    co_await replaceDocument();
    applied.set({m_document.digest, setup.profileId, m_document.matchRuleExit, m_document.globalExit});
    m_tools.state.checkIpNumProvider.update([](int &number) { ++number; });
  } else if (m_tools.state.groupsProvider.read().isEmpty()) {
    co_await inStage("post_update", [this] { return refreshLists(); });  // it was asked for them in vain
  }
  diagEvent("configuration.apply.succeeded", {{"has_profile", m_profile.has_value()},
                                              {"tun_effective", m_settings.tun.enable},
                                              {"outcome", isNew ? "applied" : "unchanged"},
                                              {"elapsed_ms", m_time.elapsed()}});
  co_return ApplyOutcome::completed;
}

QCoro::Task<> ConfigurationApply::replaceDocument() {
  const QPointer<LoadingMark> loading =
      m_options.silent ? nullptr : &m_tools.state.loadingProvider(LoadingTag::proxies);
  if (loading) loading->start();
  const auto stopLoading = qScopeGuard([=] {
    if (loading) loading->stop();
  });
  co_await inStage("config_write", [this] { return writeFile(); });
  co_await inStage("core_setup", [this] { return setUpCore(); });
  co_await inStage("post_update", [this] { return refreshLists(); });
}

template <class Function>
std::invoke_result_t<Function> ConfigurationApply::inStage(const char *name, Function work) {
  throwIfUnwanted(m_wanted);
  m_stage = name;
  diagEvent("configuration.apply.stage.started", {{"stage", name}});
  QElapsedTimer time;
  time.start();
  const auto done = co_await whileWanted(m_wanted, outcomeOf(work()));
  if (!done.failure)
    diagEvent("configuration.apply.stage.completed", {{"stage", name}, {"elapsed_ms", time.elapsed()}});
  co_return done.get();
}

QCoro::Task<> ConfigurationApply::refreshProfile() {
  if (!m_profile || m_profile->url.isEmpty() || QFile::exists(m_tools.paths.profileConfigPath(m_profile->id)))
    co_return;
  QCoro::Task<Profile> downloading = m_tools.surroundings.downloadSubscription(*m_profile);
  m_profile = co_await withTimeLimit(std::move(downloading), m_limit);
  throwIfUnwanted(m_wanted);
  co_await m_tools.profiles.putProfile(*m_profile);
}

QCoro::Task<bool> ConfigurationApply::authorizeTun() {
  if (!m_runs) co_return true;
  co_return co_await m_tools.surroundings.authorizeTun(m_settings.tun.enable, m_wanted);
}

QCoro::Task<SetupState> ConfigurationApply::readSetup() {
  const auto id = m_profile ? std::optional(m_profile->id) : std::nullopt;
  return withTimeLimit(buildSetupState(m_tools.state, m_tools.database, id), m_limit);
}

QCoro::Task<GeneratedCoreConfig> ConfigurationApply::makeDocument(SetupState setup) {
  std::optional<OrderedMap<QString, QString>> selectedMap;
  if (m_options.profile) selectedMap = m_options.profile->selectedMap;
  return withTimeLimit(m_tools.inputs.prepareCoreConfigInputs(m_settings, std::move(setup), selectedMap), m_limit);
}

QCoro::Task<> ConfigurationApply::writeFile() {
  const auto file = std::make_shared<const ReplacedFile>(m_path, m_document.documentText);
  co_await onWorker([file] { file->write(); });
  m_file = file;
}

QCoro::Task<> ConfigurationApply::setUpCore() {
  m_coreAsked = true;
  co_await m_tools.groups.setUpCore(m_options.profile, m_options.mode);
  m_coreAccepted = true;
}

QCoro::Task<> ConfigurationApply::refreshLists() {
  co_await m_tools.groups.updateGroups();
  co_await m_tools.groups.refreshProxyProviders();
}

QCoro::Task<> ConfigurationApply::rollBack() {
  const auto restored = co_await outcomeOf(onWorker([file = m_file] { file->putBack(); }));
  m_isFileSound = !restored.failure;
  if (restored.failure)
    diagEvent("configuration.rollback.failed", {{"stage", m_stage}, {"error_type", failureType(restored.failure)}});
}

void ConfigurationApply::tellEnd(const std::exception_ptr &failure) const {
  Json fields{{"stage", m_stage}, {"elapsed_ms", m_time.elapsed()}};
  if (!m_wanted()) return diagEvent("configuration.apply.superseded", fields);

  fields["tun_effective"] = m_settings.tun.enable;
  diagEvent("configuration.apply.failed", coreFailureFields(failure, fields));
  appLog("apply configuration failed at " + m_stage + ": " + failureText(failure), LogLevel::warning);
}

Json coreFailureFields(const std::exception_ptr &failure, Json fields) {
  fields["timed_out"] = failureAs<TimedOut>(failure) != nullptr;
  fields.update(failureFields(failure));
  if (const auto *refusal = failureAs<CoreMethodException>(failure))
    fields.update({{"error_code", refusal->code()}, {"details", refusal->details}});
  return fields;
}

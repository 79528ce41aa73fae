#pragma once

#include <functional>

#include "generated_core_config.h"
#include "override_scripts.h"
#include "setup_state.h"

struct CoreConfigInputs;

// As which program subscriptions are asked for. Servers choose the form of their answer by it.
QString subscriptionUserAgent();

// Gathers what the core's document is made of, and makes it.
class CoreInputs {
 public:
  // Gives the profile's configuration as the core reads it.
  using ReadProfile = std::function<QCoro::Task<Json>(qint64 profileId)>;

  CoreInputs(const AppState &state, const AppPaths &paths, const OverrideScripts &scripts, QString defaultTestUrl,
             ReadProfile readProfileConfig);

  // The selected map holds the members that the user chose in groups; without one, that of the current profile counts.
  // Without a profile the texts are empty. Fails when the profile can't be read, its script fails, or parts of it are
  // of the wrong kind.
  QCoro::Task<GeneratedCoreConfig> prepareCoreConfigInputs(
      PatchClashConfig patch, SetupState setup, std::optional<OrderedMap<QString, QString>> selectedMap = {}) const;

 private:
  QCoro::Task<Json> profileConfig(SetupState setup) const;
  QCoro::Task<> readProfileConfig(qint64 profileId, std::shared_ptr<Json> config) const;
  QStringList subscriptionHosts() const;

  const AppState &m_state;
  AppPaths m_paths;
  OverrideScripts m_scripts;
  QString m_defaultTestUrl;
  ReadProfile m_readProfileConfig;
};

// Makes the document on a worker.
QCoro::Task<GeneratedCoreConfig> runCoreConfigWorker(CoreConfigInputs inputs);

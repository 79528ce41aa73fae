#pragma once

#include <QElapsedTimer>

#include "connection_tools.h"
#include "generated_core_config.h"
#include "provider.h"
#include "replaced_file.h"
#include "setup_state.h"

// One way through the stages that bring the core onto a profile and the settings. A stage begins only while somebody
// wants the result. After a failure the core's file is as it was before.
class ConfigurationApply {
 public:
  // `runs` tells whether the program is connected or shall be: only then the core gets TUN.
  ConfigurationApply(const ConnectionTools &tools, ApplyOptions options, bool runs, std::chrono::milliseconds limit);

  // Compares with what the core has, and replaces it.
  QCoro::Task<ApplyOutcome> run(Provider<AppliedConfiguration> &applied);

  const QString &stage() const { return m_stage; }  // the last that began
  bool hasTouchedCore() const { return m_coreAsked; }
  bool isFileSound() const { return m_isFileSound; }

 private:
  QCoro::Task<ApplyOutcome> passStages(Provider<AppliedConfiguration> &applied);
  QCoro::Task<> replaceDocument();

  template <class Function>
  std::invoke_result_t<Function> inStage(const char *name, Function work);

  QCoro::Task<> refreshProfile();
  QCoro::Task<bool> authorizeTun();
  QCoro::Task<SetupState> readSetup();
  QCoro::Task<GeneratedCoreConfig> makeDocument(SetupState setup);
  QCoro::Task<> writeFile();
  QCoro::Task<> setUpCore();
  QCoro::Task<> refreshLists();
  QCoro::Task<> rollBack();

  void tellEnd(const std::exception_ptr &failure) const;

  const ConnectionTools &m_tools;
  const ApplyOptions m_options;
  const Wanted m_wanted;
  const bool m_runs;
  const std::chrono::milliseconds m_limit;
  const QString m_path;

  QElapsedTimer m_time;
  QString m_stage;
  std::optional<Profile> m_profile;
  PatchClashConfig m_settings;
  GeneratedCoreConfig m_document;
  std::shared_ptr<const ReplacedFile> m_file;  // once it is written
  bool m_isFileSound = true;
  bool m_coreAsked = false;
  bool m_coreAccepted = false;
};

#pragma once

#include <QTimer>

#include "preference_store.h"
#include "settings_state.h"

// Writes the settings down soon after they change.
class ConfigSaver : public QObject {
  Q_OBJECT
 public:
  ConfigSaver(const SettingsState &settings, PreferenceStore &store,
              std::chrono::milliseconds retryPause = std::chrono::seconds(30));
  ~ConfigSaver() override;

  // Once nothing more was asked for within 600 ms, or after 3 s.
  void scheduleConfigSave();

  // After a failure it is tried again by itself.
  QCoro::Task<> persistCurrentConfig();

  // For the end of the program: gives back when all that was changed is on the disk, other preferences too.
  QCoro::Task<> flush();

 signals:
  // For the user. Further failures aren't told until a save succeeded.
  void saveFailed(const QString &text);

 private:
  void noteOutcome(const Config &config, const std::exception_ptr &failure);

  const SettingsState &m_settings;
  PreferenceStore &m_store;
  const std::chrono::milliseconds m_retryPause;
  QTimer m_delay;
  QTimer m_longestDelay;
  bool m_isFailing = false;
  StillWanted m_saves;
  std::unique_ptr<const Config> m_saved;  // none while it isn't known what stands on the disk
};

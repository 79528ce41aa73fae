#pragma once

#include <QTimer>

#include "preference_store.h"
#include "settings_state.h"

// Writes the settings down soon after they change.
class ConfigSaver : public QObject {
  Q_OBJECT
 public:
  ConfigSaver(const SettingsState &settings, PreferenceStore &store);

  // Once nothing more was asked for within 600 ms.
  void scheduleConfigSave() { m_delay.start(); }

  QCoro::Task<> persistCurrentConfig();

  // For the end of the program: gives back when all that was changed is on the disk, other preferences too.
  QCoro::Task<> flush();

 private:
  const SettingsState &m_settings;
  PreferenceStore &m_store;
  QTimer m_delay;
  StillWanted m_saves;
  std::optional<Config> m_saved;  // none while it isn't known what stands on the disk
};

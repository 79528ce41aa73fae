#include "config_saver.h"

using namespace std::chrono_literals;

ConfigSaver::ConfigSaver(const SettingsState &settings, PreferenceStore &store)
    : m_settings(settings), m_store(store), m_saved(settings.configProvider.read()) {
  m_delay.setSingleShot(true);
  m_delay.setInterval(600ms);
  connect(&m_delay, &QTimer::timeout, this, [this] { detach(persistCurrentConfig()); });
  settings.configProvider.listen(this, [this](const Config &, const Config &) { scheduleConfigSave(); });
}

QCoro::Task<> ConfigSaver::persistCurrentConfig() {
  m_delay.stop();
  const auto isLatest = m_saves.begin();
  const Config config = m_settings.configProvider.read();
  m_saved.reset();
  co_await m_store.saveConfig(config);
  if (isLatest()) m_saved = config;
}

QCoro::Task<> ConfigSaver::flush() {
  if (m_settings.configProvider.read() != m_saved) co_await persistCurrentConfig();
  co_await m_store.pendingWrites();
}

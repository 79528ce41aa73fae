#include "config_saver.h"

#include "failure_type.h"
#include "records/settings.h"

using namespace std::chrono_literals;

// Its failure was told, and the next attempt will come.
static QCoro::Task<> saveQuietly(ConfigSaver *saver) { co_await outcomeOf(saver->persistCurrentConfig()); }

ConfigSaver::ConfigSaver(const SettingsState &settings, PreferenceStore &store, std::chrono::milliseconds retryPause)
    : m_settings(settings),
      m_store(store),
      m_retryPause(retryPause),
      m_saved(std::make_unique<const Config>(settings.configProvider.read())) {
  for (QTimer *timer : {&m_delay, &m_longestDelay}) {
    timer->setSingleShot(true);
    connect(timer, &QTimer::timeout, this, [this] { detach(saveQuietly(this)); });
  }
  settings.configProvider.listen(this, [this](const Config &, const Config &) { scheduleConfigSave(); });
}

ConfigSaver::~ConfigSaver() = default;

void ConfigSaver::scheduleConfigSave() {
  m_delay.start(600ms);
  if (!m_longestDelay.isActive()) m_longestDelay.start(3s);
}

QCoro::Task<> ConfigSaver::persistCurrentConfig() {
  m_delay.stop();
  m_longestDelay.stop();
  const auto isLatest = m_saves.begin();
  const Config config = m_settings.configProvider.read();
  m_saved.reset();
  const auto saved = co_await outcomeOf(m_store.saveConfig(config));
  if (isLatest()) noteOutcome(config, saved.failure);
  saved.get();
}

void ConfigSaver::noteOutcome(const Config &config, const std::exception_ptr &failure) {
  const bool wasFailing = std::exchange(m_isFailing, bool(failure));
  if (!failure) {
    m_saved = std::make_unique<const Config>(config);
    return;
  }
  if (!m_delay.isActive()) m_delay.start(m_retryPause);
  if (!wasFailing) emit saveFailed(failureText(failure));
}

QCoro::Task<> ConfigSaver::flush() {
  if (!m_saved || m_settings.configProvider.read() != *m_saved) co_await persistCurrentConfig();
  co_await m_store.pendingWrites();
}

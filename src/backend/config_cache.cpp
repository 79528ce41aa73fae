#include "config_cache.h"

#include "account_keys.h"
#include "clock.h"
#include "read_file.h"
#include "request_failure.h"

static const QString formerKey = "xboard.remote_config.encrypted.v1";

// A copy of other sources or keys isn't found.
static QString fingerprintOf(const Deployment::Backend &deployment) {
  const Json parts{deployment.configSources, deployment.contentKey, deployment.verificationKey};
  return sha256Hex(QString::fromUtf8(dumpJson(parts)));
}

ConfigCache::ConfigCache(Preferences &preferences, const Deployment::Backend &deployment, const QString &emergencyFile)
    : m_preferences(preferences),
      m_deployment(deployment),
      m_emergencyFile(emergencyFile),
      m_key(formerKey + u'.' + fingerprintOf(deployment)) {}

RemoteConfig ConfigCache::load() {
  const QByteArray envelope = storedEnvelope();
  if (envelope.isEmpty()) return {};
  try {
    return openVerified(envelope, m_deployment, true);
  } catch (const ApiRemoteConfigException &) {
    detach(m_preferences.remove(m_key));
    return {};
  }
}

QByteArray ConfigCache::storedEnvelope() const {
  try {
    auto text = m_preferences.read<QString>(m_key);
    if (!text) text = m_preferences.read<QString>(formerKey);
    if (!text) return {};
    const Json record = parseJson(text->toUtf8());
    const bool isValid = record.is_object() && record.value("version", Json()) == 1 &&
                         record.value("candidateCount", Json()).is_number_integer() && record["candidateCount"] > 0;
    return isValid ? jsonToText(record.value("encryptedConfig", Json())).toUtf8() : QByteArray();
  } catch (const std::exception &) {
    return {};
  }
}

QCoro::Task<> ConfigCache::store(RemoteConfig config) {
  const Json record{{"version", 1},
                    {"verifiedAt", utcText(std::chrono::system_clock::now())},
                    {"candidateCount", config->endpoints.size()},
                    {"encryptedConfig", config->rawEnvelope}};
  co_await outcomeOf(m_preferences.write(m_key, QString::fromUtf8(dumpJson(record))));
}

RemoteConfig ConfigCache::loadEmergency() const {
  const auto envelope = readFile(m_emergencyFile);
  if (!envelope) throw ApiRemoteConfigException(ApiRemoteConfigFailure::http);
  return openVerified(*envelope, m_deployment, true);
}

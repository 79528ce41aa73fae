#pragma once

#include "preferences.h"
#include "verified_remote_config.h"

// The copies of the remote configuration that serve while no source answers: the last one that came, and the one that
// ships with the program. Both are kept sealed, and proved anew each time they are read.
class ConfigCache {
 public:
  ConfigCache(Preferences &preferences, const Deployment::Backend &deployment, const QString &emergencyFile);

  // Null if there is none. One that isn't the operator's is thrown away.
  RemoteConfig load();
  QCoro::Task<> store(RemoteConfig config);  // never fails

  RemoteConfig loadEmergency() const;  // throws

 private:
  QByteArray storedEnvelope() const;

  Preferences &m_preferences;
  Deployment::Backend m_deployment;
  QString m_emergencyFile;
  QString m_key;
};

#pragma once

#include "local_secret_store.h"
#include "records/settings.h"

// The passwords of the user's chain proxies, which are one secret and don't stand in the stored configuration.
class ChainProxyPasswords {
 public:
  explicit ChainProxyPasswords(LocalSecretStore &secrets) : m_secrets(secrets) {}

  // Gives the entries their stored passwords, unless they come with one. If these can't be read, the entries go
  // without.
  QCoro::Task<QList<ChainProxyConfig>> fill(QList<ChainProxyConfig> proxies);

  // Writes only what differs from what was read. So a secret that couldn't be read stays until the user enters a
  // password anew.
  QCoro::Task<> save(QList<ChainProxyConfig> proxies);

  // Whether some came with the configuration's text and stand nowhere else yet.
  bool areOnlyInText() const { return m_areOnlyInText; }

 private:
  using Passwords = OrderedMap<QString, QString>;  // by the name of the entry

  LocalSecretStore &m_secrets;
  Passwords m_stored;
  bool m_areOnlyInText = false;
};

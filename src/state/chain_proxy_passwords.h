#pragma once

#include "local_secret_store.h"
#include "waiting.h"

struct ChainProxyConfig;

// The passwords of the user's chain proxies, which are one secret and don't stand in the stored configuration.
class ChainProxyPasswords {
 public:
  explicit ChainProxyPasswords(LocalSecretStore &secrets) : m_secrets(secrets) {}

  // Gives the entries their stored passwords, unless they come with one. If these can't be read, the entries go
  // without, but keep the name of theirs.
  QCoro::Task<QList<ChainProxyConfig>> fill(QList<ChainProxyConfig> proxies);

  // Before the entries are stored, their passwords are added to those of the entries that stand there still; afterwards
  // the others go. So whenever the program dies, each stored entry has its password.
  //
  // Both write only what differs from what was read: a secret that couldn't be read stays until the user enters a
  // password anew.
  QCoro::Task<> add(QList<ChainProxyConfig> proxies);
  QCoro::Task<> removeOthers(QList<ChainProxyConfig> proxies);

  // The entries as they find their present passwords, for when these can't be added.
  QList<ChainProxyConfig> withNamesOfStored(QList<ChainProxyConfig> proxies) const;

  // Whether some came with the configuration's text and stand nowhere else yet.
  bool areOnlyInText() const { return m_areOnlyInText; }

 private:
  using Passwords = OrderedMap<QString, QString>;  // by the name of the entry

  static Passwords passwordsOf(const QList<ChainProxyConfig> &proxies);
  QCoro::Task<> store(Passwords passwords);

  LocalSecretStore &m_secrets;
  Passwords m_stored;
  bool m_areOnlyInText = false;
  Existence m_exists;
};

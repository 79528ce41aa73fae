#include "chain_proxy_passwords.h"

#include "app_log.h"
#include "records/app_settings.h"

static const QString secretName = "settings.chain_proxy_passwords";

QCoro::Task<QList<ChainProxyConfig>> ChainProxyPasswords::fill(QList<ChainProxyConfig> proxies) {
  bool isReadable = false;
  try {
    const std::optional<QString> secret = co_await m_secrets.read(secretName);
    if (secret) m_stored = fromJson<Passwords>(parseJson(secret->toUtf8()));
    isReadable = true;
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("the passwords of the chain proxies can't be read: ") + failure.what(), LogLevel::warning);
  }
  for (ChainProxyConfig &proxy : proxies) {
    const QString name = proxy.passwordName.value_or(proxy.name);
    if (!proxy.password.isEmpty())
      m_areOnlyInText = true;
    else if (isReadable)
      proxy.password = m_stored.value(name);
    proxy.passwordName = isReadable ? std::nullopt : std::optional(name);
  }
  co_return proxies;
}

QCoro::Task<> ChainProxyPasswords::add(QList<ChainProxyConfig> proxies) {
  Passwords all = m_stored;
  for (const auto &[name, password] : passwordsOf(proxies)) all.insert(name, password);
  co_await store(all);
  m_areOnlyInText = false;
}

QCoro::Task<> ChainProxyPasswords::removeOthers(QList<ChainProxyConfig> proxies) { return store(passwordsOf(proxies)); }

QList<ChainProxyConfig> ChainProxyPasswords::withNamesOfStored(QList<ChainProxyConfig> proxies) const {
  for (ChainProxyConfig &proxy : proxies)
    for (const auto &[name, password] : m_stored)
      if (password == proxy.password) proxy.passwordName = name;
  return proxies;
}

ChainProxyPasswords::Passwords ChainProxyPasswords::passwordsOf(const QList<ChainProxyConfig> &proxies) {
  Passwords passwords;
  for (const ChainProxyConfig &proxy : proxies)
    if (!proxy.password.isEmpty()) passwords.insert(proxy.name, proxy.password);
  return passwords;
}

QCoro::Task<> ChainProxyPasswords::store(Passwords passwords) {
  if (passwords == m_stored) co_return;
  const QString secret = QString::fromUtf8(dumpJson(passwords));
  co_await whileWanted(m_exists,
                       passwords.isEmpty() ? m_secrets.remove(secretName) : m_secrets.write(secretName, secret));
  m_stored = passwords;
}

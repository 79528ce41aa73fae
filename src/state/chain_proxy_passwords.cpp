#include "chain_proxy_passwords.h"

#include "app_log.h"

static const QString secretName = "settings.chain_proxy_passwords";

QCoro::Task<QList<ChainProxyConfig>> ChainProxyPasswords::fill(QList<ChainProxyConfig> proxies) {
  try {
    const std::optional<QString> secret = co_await m_secrets.read(secretName);
    if (secret) m_stored = fromJson<Passwords>(parseJson(secret->toUtf8()));
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("the passwords of the chain proxies can't be read: ") + failure.what(), LogLevel::warning);
  }
  for (ChainProxyConfig &proxy : proxies) {
    if (proxy.password.isEmpty())
      proxy.password = m_stored.value(proxy.name);
    else
      m_areOnlyInText = true;
  }
  co_return proxies;
}

QCoro::Task<> ChainProxyPasswords::save(QList<ChainProxyConfig> proxies) {
  Passwords passwords;
  for (const ChainProxyConfig &proxy : proxies)
    if (!proxy.password.isEmpty()) passwords.insert(proxy.name, proxy.password);
  if (passwords.isEmpty() && !m_stored.isEmpty()) co_await m_secrets.remove(secretName);
  if (!passwords.isEmpty() && passwords != m_stored)
    co_await m_secrets.write(secretName, QString::fromUtf8(dumpJson(passwords)));
  m_stored = passwords;
  m_areOnlyInText = false;
}

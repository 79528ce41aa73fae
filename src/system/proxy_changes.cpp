#include "proxy_changes.h"

#include "app_log.h"
#include "read_file.h"
#include "replace_file.h"

namespace {

bool isOurs(const ServiceProxyChange &change, const ProxyServerSetting &before, const ProxyServerSetting &now) {
  // Its address is back already, which switched it on.
  if (change.isBeingRestored && now.hasAddressOf(before)) return true;
  if (before.needsPassword && before.enabled && now.hasAddressOf(before)) return true;  // it was only switched off
  return change.namesUs(now);
}

// What the user added to our list and took out of it, done to his own. A list that has nothing of ours is another one.
QStringList withEditsOf(const QStringList &ours, const QStringList &now, QStringList before) {
  const auto isIn = [](const QStringList &list) {
    return [&list](const QString &entry) { return list.contains(entry); };
  };
  if (std::ranges::none_of(ours, isIn(now))) return now;
  before.removeIf([&](const QString &entry) { return ours.contains(entry) && !now.contains(entry); });
  for (const QString &entry : now)
    if (!ours.contains(entry) && !before.contains(entry)) before.append(entry);
  return before;
}

}  // namespace

PlainFields ServiceProxyChange::fields() {
  static const auto list = plainFields(Field{"service", &ServiceProxyChange::service}.required(),
                                       Field{"before", &ServiceProxyChange::before}.required(),
                                       Field{"ports", &ServiceProxyChange::ports}.required(),
                                       Field{"bypassLists", &ServiceProxyChange::bypassLists}.required(),
                                       Field{"livePorts", &ServiceProxyChange::livePorts},
                                       Field{"isBeingRestored", &ServiceProxyChange::isBeingRestored}.required());
  return list;
}
bool ServiceProxyChange::operator==(const ServiceProxyChange &) const = default;

ServiceProxySnapshot withoutUs(const ServiceProxyChange &change, const ServiceProxySnapshot &now) {
  const ServiceProxySnapshot &before = change.before;
  ServiceProxySnapshot theirs = now;
  for (const auto server : proxyServers)
    if (isOurs(change, before.*server, now.*server)) theirs.*server = before.*server;
  // These two the program only ever switches off.
  if (now.automaticProxy.url == before.automaticProxy.url)
    theirs.automaticProxy.enabled = now.automaticProxy.enabled || before.automaticProxy.enabled;
  theirs.autoDiscovery = now.autoDiscovery || before.autoDiscovery;

  theirs.bypassDomains = before.bypassDomains;
  if (change.bypassLists.contains(now.bypassDomains)) return theirs;
  const bool isAllElseOurs = theirs == before && !change.bypassLists.isEmpty();
  theirs.bypassDomains = isAllElseOurs ? withEditsOf(change.bypassLists.last(), now.bypassDomains, before.bypassDomains)
                                       : now.bypassDomains;
  return theirs;
}

ProxyChanges::ProxyChanges(QString path) : m_path(std::move(path)) {
  try {
    if (const auto text = readFile(m_path)) m_changes = fromJson<QList<ServiceProxyChange>>(parseJson(*text));
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("the noted proxy settings can't be read: %1").arg(failure.what()), LogLevel::warning);
  }
}

std::optional<ServiceProxyChange> ProxyChanges::find(const ServiceIdentity &service) const {
  for (const ServiceProxyChange &change : m_changes)
    if (change.service == service) return change;
  return {};
}

bool ProxyChanges::note(const ServiceProxyChange &change) {
  if (m_isOnDisk && find(change.service) == change) return true;
  drop(change.service);
  m_changes.append(change);
  return write();
}

void ProxyChanges::forget(const ServiceIdentity &service) {
  drop(service);
  write();
}

void ProxyChanges::drop(const ServiceIdentity &service) {
  m_changes.removeIf([&](const ServiceProxyChange &change) { return change.service == service; });
}

bool ProxyChanges::write() {
  m_isOnDisk = m_changes.isEmpty() && QFile::remove(m_path);  // a full disk doesn't prevent that
  if (m_isOnDisk) return true;
  try {
    replaceFile(m_path, dumpJson(m_changes));
    m_isOnDisk = true;
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("the changed proxy settings can't be noted: %1").arg(failure.what()), LogLevel::warning);
  }
  return m_isOnDisk;
}

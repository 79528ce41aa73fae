#include "system_dns.h"

#include <QCoroTimer>

#include "app_log.h"
#include "failure_type.h"

using namespace std::chrono_literals;

namespace {

constexpr auto toolLimit = 10s;
const char recordKey[] = "system_dns_record";
const char formerKey[] = "former";

void warn(const QString &text) { appLog(text, LogLevel::warning); }

OsCommand changeTo(const QString &service, const QStringList &servers) {
  const QStringList list = servers.isEmpty() ? QStringList("Empty") : servers;
  return {networksetupPath, QStringList{"-setdnsservers", service} + list};
}

}  // namespace

PlainFields SystemDnsRecord::fields() {
  static const auto list = plainFields(Field{"service", &SystemDnsRecord::service}.required(),
                                       Field{"servers", &SystemDnsRecord::servers}.required(),
                                       Field{"identity", &SystemDnsRecord::identity});
  return list;
}
bool SystemDnsRecord::operator==(const SystemDnsRecord &) const = default;

SystemDnsOverride::SystemDnsOverride(CommandRunner runner, PreferenceStore &store, QString fallbackServer,
                                     std::shared_ptr<PasswordQuestions> questions)
    : m_runner(runner),
      m_store(store),
      m_fallbackServer(std::move(fallbackServer)),
      m_writer(runner, toolLimit, "system_dns.write", std::move(questions)) {}

QCoro::Task<> SystemDnsOverride::setEnabled(bool enabled) {
  if (enabled != m_enabled) beginAnew();
  m_enabled = enabled;
  m_writer.setAim(m_enabled && !m_suspensions);
  return resync();
}

void SystemDnsOverride::tryAgain() {
  m_writer.withdrawQuestion();
  beginAnew();
  detach(resync());
}

void SystemDnsOverride::beginAnew() {
  m_writer.allowAsking();
  m_isTold = false;
}

QCoro::Task<> SystemDnsOverride::resync() {
  const Wanted exists = m_exists;
  const auto done = co_await outcomeOf(m_queue.run([this] { return sync(); }));
  if (done.failure && exists()) appLog("System DNS update failed: " + failureText(done.failure), LogLevel::error);
}

QCoro::Task<> SystemDnsOverride::endNeedlessQuestion() {
  if (co_await whileWanted(m_exists, m_writer.asksForFormerNetwork(m_exists))) m_writer.withdrawQuestion();
}

QCoro::Task<> SystemDnsOverride::shutdown() {
  ++m_suspensions;
  m_writer.setAim(false);
  beginAnew();
  return resync();
}

void SystemDnsOverride::resume() {
  if (!m_suspensions || --m_suspensions) return;
  m_writer.setAim(m_enabled);
  detach(resync());
}

QCoro::Task<> SystemDnsOverride::sync() {
  const auto mark = m_writer.markBusy();
  NetworkTools tools(m_runner, toolLimit, m_exists);
  if (m_writer.aimsAtOurs()) {
    co_await apply(tools);
  } else {
    co_await restoreWithPatience(tools);
  }
  if (tools.firstFailure()) warn(failureText(*tools.firstFailure()));
}

QCoro::Task<> SystemDnsOverride::restoreWithPatience(NetworkTools &tools) {
  bool isDone = co_await restore(tools);
  for (int tries = 1; !isDone && m_writer.mayAsk() && tries < 3; ++tries) {
    co_await whileWanted(m_exists, QCoro::sleepFor(250ms));
    if (m_writer.aimsAtOurs()) co_return;
    isDone = co_await restore(tools);
  }
  // Who refuses it as he leaves stays connected, and needs the resolver.
  if (isDone || m_writer.aimsAtOurs() || m_suspensions) co_return;
  if (!std::exchange(m_isTold, true)) emit leftBehind(m_fallbackServer);
}

QCoro::Task<> SystemDnsOverride::apply(NetworkTools &tools) {
  const auto primary = co_await readPrimaryService(tools);
  if (!primary) {
    warn("Skipped the system DNS update, no default network service");
    co_return;
  }
  const auto &[service, identity, among] = *primary;
  const auto text = co_await tools.networksetup({"-getdnsservers", service});
  if (!text) {
    warn("Skipped the system DNS update, unable to read " + service);
    co_return;
  }

  const QStringList servers = parseEntries(*text);
  if (servers.contains(m_fallbackServer)) co_return;
  // Other services keep it, since whoever comes back to their network might be asked for a password again.
  QList<SystemDnsRecord> others = readRecords();
  others.removeIf([&](const SystemDnsRecord &record) { return record.identity == identity; });
  co_await keep(others + QList{SystemDnsRecord{service, servers, identity}});
  m_writer.setService(identity);
  co_await m_writer.write({changeTo(service, servers + QStringList(m_fallbackServer))}, true, m_exists);
  // The tool may refuse and yet say that all went well.
  const auto written = co_await tools.networksetup({"-getdnsservers", service});
  if (written && !parseEntries(*written).contains(m_fallbackServer)) co_await keep(others);
}

QCoro::Task<bool> SystemDnsOverride::restore(NetworkTools &tools) {
  QStringList ids;
  for (const SystemDnsRecord &record : readRecords()) ids.append(record.identity.value_or(ServiceIdentity()).serviceId);
  if (ids.isEmpty()) co_return true;
  const auto services = co_await readNetworkServices(tools, ids);
  if (!services) co_return false;
  Rest rest = co_await findRest(tools, *services);
  if (!rest.changes.isEmpty()) {
    co_await m_writer.write(rest.changes, false, m_exists);
    rest = co_await findRest(tools, *services);
  }
  co_await keep(rest.records);
  for (const QString &service : rest.services) warn("Failed to restore the system DNS of " + service);
  co_return rest.services.isEmpty();
}

// Only the resolver that was added goes. What somebody else has done to the list since then stays.
QCoro::Task<SystemDnsOverride::Rest> SystemDnsOverride::findRest(NetworkTools &tools, NetworkServices services) {
  Rest rest;
  for (const SystemDnsRecord &record : readRecords()) {
    const ServiceIdentity identity = record.identity.value_or(ServiceIdentity());
    if (record.identity && identity.networkSetId != services.active.networkSetId) {
      rest.records.append(record);
      continue;
    }
    const QString service = services.names.value(identity.serviceId, record.service);  // it may have a new name
    const CommandOutcome answer = co_await tools.run({networksetupPath, "-getdnsservers", service});
    if (answer.result && answer.result->standardOutput.contains("is not a recognized network service")) continue;
    QStringList servers = answer.ok ? parseEntries(answer.result->standardOutput) : QStringList();
    if (answer.ok && (record.servers.contains(m_fallbackServer) || !servers.removeAll(m_fallbackServer))) continue;
    if (answer.ok) rest.changes.append(changeTo(service, servers));
    tools.remember(answer);
    rest.records.append(record);
    rest.services.append(service);
  }
  co_return rest;
}

// As a text, like all objects among the preferences. What older versions read is the latest one, which holds the
// others.
QCoro::Task<> SystemDnsOverride::keep(QList<SystemDnsRecord> records) {
  if (records == readRecords()) co_return;
  Json value;
  if (!records.isEmpty()) {
    Json latest = records.takeLast();
    if (!records.isEmpty()) latest[formerKey] = records;
    value = dumpJson(latest);
  }
  co_await whileWanted(m_exists, m_store.write({{recordKey, value}}));
}

QList<SystemDnsRecord> SystemDnsOverride::readRecords() const {
  try {
    const auto latest = m_store.readJsonObject(recordKey);
    if (!latest) return {};
    return fromJson<QList<SystemDnsRecord>>(latest->value(formerKey, Json::array())) +
           QList{fromJson<SystemDnsRecord>(*latest)};
  } catch (const std::exception &failure) {
    warn(QStringLiteral("getSystemDnsRecord error %1").arg(failure.what()));
    return {};
  }
}

#include "system_dns.h"

#include <QCoroTimer>

#include "app_log.h"
#include "failure_type.h"

using namespace std::chrono_literals;

namespace {

constexpr auto toolLimit = 10s;
const char recordKey[] = "system_dns_record";

void warn(const QString &text) { appLog(text, LogLevel::warning); }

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
  NetworkTools tools(m_runner, toolLimit, m_exists);
  if (m_writer.aimsAtOurs()) {
    co_await apply(tools);
  } else {
    co_await restoreWithPatience(tools);
  }
  if (tools.firstFailure()) warn(failureText(*tools.firstFailure()));
}

QCoro::Task<> SystemDnsOverride::restoreWithPatience(NetworkTools &tools) {
  Rest rest = co_await restore(tools);
  for (int tries = 1; rest == Rest::here && m_writer.mayAsk() && tries < 3; ++tries) {
    co_await whileWanted(m_exists, QCoro::sleepFor(250ms));
    if (m_writer.aimsAtOurs()) co_return;
    rest = co_await restore(tools);
  }
  // Who refuses it as he leaves stays connected, and needs the resolver.
  if (rest != Rest::here || m_writer.aimsAtOurs() || m_suspensions) co_return;
  if (!std::exchange(m_isTold, true)) emit leftBehind(m_fallbackServer);
}

QCoro::Task<> SystemDnsOverride::apply(NetworkTools &tools) {
  auto device = readDefaultDevice(tools);  // meanwhile
  const auto services = co_await readNetworkServices(tools);
  const QString service = services.value_or(NetworkServices()).nameAt((co_await device).value_or(QString()));
  const auto identity = services ? services->identityOf(service) : std::nullopt;
  if (!identity) {
    warn("Skipped the system DNS update, no default network service");
    co_return;
  }
  const auto record = readRecord();
  if (record && record->identity != identity && co_await restore(tools) != Rest::none) {
    warn(QStringLiteral("Skipped the system DNS update, %1 still holds it").arg(record->service));
    co_return;
  }
  const auto text = co_await tools.networksetup({"-getdnsservers", service});
  if (!text) {
    warn("Skipped the system DNS update, unable to read " + service);
    co_return;
  }
  const QStringList servers = parseEntries(*text);
  if (servers.contains(m_fallbackServer)) co_return;

  co_await keep(SystemDnsRecord{service, servers, identity});
  if (!co_await setServers(tools, service, servers + QStringList(m_fallbackServer))) co_await restore(tools);
}

// Only the resolver that was added goes. What somebody else has done to the list since then stays.
QCoro::Task<SystemDnsOverride::Rest> SystemDnsOverride::restore(NetworkTools &tools) {
  const auto record = readRecord();
  if (!record) co_return Rest::none;
  const ServiceIdentity identity = record->identity.value_or(ServiceIdentity());
  const auto services = co_await readNetworkServices(tools, QStringList(identity.serviceId));
  if (!services) co_return Rest::here;
  if (record->identity && identity.networkSetId != services->active.networkSetId) co_return Rest::elsewhere;
  const QString service = services->names.value(identity.serviceId, record->service);  // it may have a new name

  const CommandOutcome answer = co_await tools.run({networksetupPath, "-getdnsservers", service});
  const bool isGone = answer.result && answer.result->standardOutput.contains("is not a recognized network service");
  if (!answer.ok && !isGone) {
    tools.remember(answer);
    co_return Rest::here;
  }

  QStringList servers = isGone ? QStringList() : parseEntries(answer.result->standardOutput);
  if (!record->servers.contains(m_fallbackServer) && servers.removeAll(m_fallbackServer) &&
      !co_await setServers(tools, service, servers)) {
    warn("Failed to restore the system DNS of " + service);
    co_return Rest::here;
  }
  co_await keep({});
  co_return Rest::none;
}

QCoro::Task<bool> SystemDnsOverride::setServers(NetworkTools &tools, QString service, QStringList servers) {
  const QStringList list = servers.isEmpty() ? QStringList("Empty") : servers;
  const CommandOutcome outcome =
      co_await m_writer.write({{networksetupPath, QStringList{"-setdnsservers", service} + list}}, m_exists);
  if (!outcome.ok) co_return false;
  // The tool may refuse and yet say that all went well.
  const auto text = co_await tools.networksetup({"-getdnsservers", service});
  co_return text &&parseEntries(*text) == servers;
}

// As a text, like all objects among the preferences.
QCoro::Task<> SystemDnsOverride::keep(std::optional<SystemDnsRecord> record) {
  const Json value = record ? dumpJson(*record) : Json();
  co_await whileWanted(m_exists, m_store.write({{recordKey, value}}));
}

std::optional<SystemDnsRecord> SystemDnsOverride::readRecord() const {
  try {
    const auto record = m_store.readJsonObject(recordKey);
    return record ? std::optional(fromJson<SystemDnsRecord>(*record)) : std::nullopt;
  } catch (const std::exception &failure) {
    warn(QStringLiteral("getSystemDnsRecord error %1").arg(failure.what()));
    return {};
  }
}

/*
 * Keeps one current configuration and decides for each caller whether memory, a running load, a
 * new load or a stored copy serves. A load passes from start through run to finish, which alone
 * applies a result or begins a pause after a failure, and only for the load with the highest
 * number. inUse prefers a copy at once and refreshes behind it, while latest tries a load first.
 * When the foreground queue is closed, a normal load gives way to a current configuration that is
 * good enough, and the refresh is put off.
 */
#include "remote_config.h"

#include "event_log.h"
#include "request_failure.h"
#include "time_limit.h"

using namespace std::chrono_literals;

constexpr auto freshFor = 300s;
constexpr std::array pauses{30s, 60s, 120s, 240s, 300s};  // after the first failure in a row, the second, …

struct RemoteConfigService::Load {
  int number;
  ConfigLoadOptions options;
  SharedResult<RemoteConfig> result = {};
};

static bool hasEndpoints(const RemoteConfig &config) { return config && !config->endpoints.isEmpty(); }

static bool serves(const RemoteConfig &config, const ConfigLoadOptions &options) {
  return options.requireEndpoints ? hasEndpoints(config) : config != nullptr;
}

static void recordFallback(const char *source, const RemoteConfig &config) {
  Json fields{{"source", source}, {"purpose", "candidate_endpoints"}, {"candidate_count", config->endpoints.size()}};
  EventLog::shared().record("api.config.fallback", fields);
}

static void recordCacheUse(const char *source, const RemoteConfig &config) {
  EventLog::shared().record(
      "api.config.cache.used",
      {{"source", source}, {"candidate_count", config->endpoints.size()}, {"network_request_started", false}});
}

RemoteConfigService::RemoteConfigService(HttpClient &direct, Preferences &preferences, ForegroundActionQueue &queue,
                                         const Deployment::Backend &deployment, const QString &emergencyFile, Clock now)
    : m_queue(queue), m_now(now), m_fetch(direct, deployment, now), m_cache(preferences, deployment, emergencyFile) {}

QCoro::Task<RemoteConfig> RemoteConfigService::load(ConfigLoadOptions options) {
  // A forced load is joined by everybody. A caller that forces one itself skips the fresh memory,
  // the deferral, a normal load on its way and the pause after a failure.
  std::shared_ptr<Load> load = m_forcedLoad;
  if (!load && !options.forceRefresh) {
    if (serves(m_current, options) && isFresh()) {
      recordCacheUse("fresh_memory", m_current);
      co_return std::as_const(m_current);
    }
    if (mustWait(options)) {
      refreshWhenAllowed(options.requireEndpoints);
      recordCacheUse("activity_deferred", m_current);
      co_return std::as_const(m_current);
    }
    load = m_normalLoad;
    if (!load) throwRecentFailure();
  }
  if (load)
    EventLog::shared().record("api.config.request.joined",
                              {{"source", load->options.forceRefresh ? "forced_inflight" : "normal_inflight"},
                               {"config_revision", load->number},
                               {"network_request_started", false}});
  else
    load = start(options);

  const RemoteConfig config = co_await whileWanted(m_exists, load->result.join());
  // The joined load may have been started by somebody who didn't need endpoints. If they are
  // missing, another load that requires them follows, forced if the joined one was.
  if (serves(config, options)) co_return config;
  co_return co_await this->load({.requireEndpoints = true, .forceRefresh = load->options.forceRefresh});
}

QCoro::Task<RemoteConfig> RemoteConfigService::inUse() {
  if (hasEndpoints(m_current) && isFresh()) co_return std::as_const(m_current);

  const RemoteConfig copy = hasEndpoints(m_current) ? m_current : m_cache.load();
  if (copy) {
    // Only fills a gap: a current configuration without endpoints stays. m_loadedAt isn't set, so
    // the copy doesn't count as fresh and the refresh below really loads.
    if (!m_current) m_current = copy;
    recordFallback("verified_cache", copy);
    refreshWhenAllowed();
    co_return copy;
  }

  // The failure is kept as a value, since the emergency configuration is still to be tried and the
  // worse of both failures is thrown if that fails too.
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(withTimeLimit(load({.requireEndpoints = true}), 2s)));
  if (loaded.value) co_return *loaded.value;
  // Another load may have set it during the wait.
  if (hasEndpoints(m_current)) co_return std::as_const(m_current);
  try {
    m_current = m_cache.loadEmergency();
  } catch (const std::exception &) {
    const auto emergency = toRemoteConfigException(std::current_exception());
    const auto failure = toRemoteConfigException(loaded.failure);
    throw isMoreSevere(emergency, failure) ? emergency : failure;
  }
  recordFallback("verified_emergency", m_current);
  detach(m_cache.store(m_current));
  co_return std::as_const(m_current);
}

QCoro::Task<RemoteConfig> RemoteConfigService::latest() {
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(withTimeLimit(load({.requireEndpoints = true}), 2s)));
  if (loaded.value) co_return *loaded.value;
  co_return co_await inUse();
}

void RemoteConfigService::refreshWhenAllowed(bool requireEndpoints) {
  if (m_queue.isOpen()) {
    detach(refresh(requireEndpoints));
    return;
  }
  // Several calls may be put off before the queue opens. The flag remembers whether one of them
  // needed endpoints, and the first action to run takes it and resets it for the others.
  m_deferredRequireEndpoints |= requireEndpoints;
  m_queue.enqueue(this, [this] { refreshWhenAllowed(std::exchange(m_deferredRequireEndpoints, false)); });
}

QCoro::Task<> RemoteConfigService::refresh(bool requireEndpoints) {
  // Nobody waits for this load, so its failure ends here; finish has already noted the pause.
  co_await outcomeOf(load({.requireEndpoints = requireEndpoints}));
}

std::shared_ptr<RemoteConfigService::Load> RemoteConfigService::start(const ConfigLoadOptions &options) {
  const auto load = std::make_shared<Load>(Load{++m_latestLoad, options});
  // A forced load pushes an older normal one out of sight, so nobody joins that any more. It still
  // runs to its end and answers those who wait for it.
  m_normalLoad = options.forceRefresh ? nullptr : load;
  if (options.forceRefresh) m_forcedLoad = load;
  detach(run(load));
  return load;
}

QCoro::Task<> RemoteConfigService::run(std::shared_ptr<Load> load) {
  // A copy, because the service may be gone after the co_await. Then only the load may be touched,
  // which this coroutine keeps alive through its shared_ptr. For the same reason exists() is asked
  // before mustWait reads members.
  const Wanted exists = m_exists;
  const auto mayBegin = [=, this] { return exists() && (load->options.forceRefresh || !mustWait(load->options)); };
  const auto outcome = co_await outcomeOf(m_fetch.run(load->options, mayBegin));
  if (exists())
    finish(*load, outcome);
  else
    load->result.settle(outcome);
}

void RemoteConfigService::finish(Load &load, const Outcome<RemoteConfig> &outcome) {
  // Forgotten before the result is settled, or a waiter that loads again for missing endpoints
  // could join this finished load once more.
  for (auto running : {&m_normalLoad, &m_forcedLoad})
    if (running->get() == &load) running->reset();

  // If forced load 2 starts while load 1 runs, the outcome of 1 still reaches its waiters but
  // neither replaces m_current nor begins a pause.
  const bool isLatest = load.number == m_latestLoad;
  try {
    const RemoteConfig config = outcome.get();
    if (isLatest) apply(config);
    load.result.succeed(config);
  } catch (const SupersededRequest &) {
    // The program went to the background, where a copy will do.
    refreshWhenAllowed(load.options.requireEndpoints);
    load.result.succeed(m_current);
  } catch (const ApiRemoteConfigException &failure) {
    if (isLatest) rest(failure);
    load.result.fail(failure);
  } catch (...) {
    load.result.settle(outcome);
  }
}

void RemoteConfigService::apply(const RemoteConfig &config) {
  m_current = config;
  m_loadedAt = m_now();
  m_rest.reset();
  m_failures = 0;
  // Without endpoints it would be of no use to inUse, which looks to the cache for hosts.
  if (hasEndpoints(config)) detach(m_cache.store(config));
}

Json RemoteConfigService::Rest::fieldsAt(Time now) const {
  const auto milliseconds = [](auto time) { return std::chrono::floor<std::chrono::milliseconds>(time).count(); };
  return {{"retry_in_ms", milliseconds(until - now)}, {"retry_at_unix_ms", milliseconds(until.time_since_epoch())}};
}

void RemoteConfigService::rest(const ApiRemoteConfigException &failure) {
  // The first failure in a row gives index 0 and 30 s, the fifth index 4 and 300 s, and later ones
  // stay at 300 s until apply sets the count back. The failure must carry network facts, which are
  // dereferenced below and in throwRecentFailure.
  const auto pause = pauses[std::min<size_t>(m_failures++, pauses.size() - 1)];
  m_rest = Rest{failure, m_now(), m_now() + pause};
  Json fields = toLogFields(*failure.request.networkFailure);
  fields["failure_count"] = m_failures;
  fields.update(m_rest->fieldsAt(m_rest->from));
  EventLog::shared().record("api.config.backoff.scheduled", fields);
}

bool RemoteConfigService::isFresh() const {
  if (!m_loadedAt) return false;
  const auto age = m_now() - *m_loadedAt;
  // The system clock can be set back, which makes the age negative; the configuration then counts
  // as old instead of staying fresh for too long.
  return age >= 0s && age < freshFor;
}

// In the background nobody needs a newer copy.
bool RemoteConfigService::mustWait(const ConfigLoadOptions &options) const {
  return !m_queue.isOpen() && serves(m_current, options);
}

void RemoteConfigService::throwRecentFailure() const {
  const auto now = m_now();
  // A time before the start of the pause means that the clock was set back, and the pause is
  // dropped rather than prolonged.
  if (!m_rest || now < m_rest->from || now >= m_rest->until) return;
  Json fields = toLogFields(*m_rest->failure.request.networkFailure);
  fields.update({{"source", "failure_backoff"},
                 {"network_request_started", false},
                 {"failure_age_ms", std::chrono::floor<std::chrono::milliseconds>(now - m_rest->from).count()}});
  fields.update(m_rest->fieldsAt(now));
  EventLog::shared().record("api.config.failure.reused", fields);
  throw m_rest->failure;
}

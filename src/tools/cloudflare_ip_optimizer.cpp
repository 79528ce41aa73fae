#include "cloudflare_ip_optimizer.h"

#include "ip_address.h"
#include "outcome.h"

namespace {

constexpr int latenciesAtOnce = 16;
constexpr int downloadsAtOnce = 3;
constexpr qsizetype downloads = 12;

template <class Item, class Result>
using Probe = std::function<QCoro::Task<std::optional<Result>>(Item item)>;

template <class Item, class Result>
struct Measurement {
  QList<Item> items;
  Probe<Item, Result> probe;
  std::function<void(int done)> onDone;
  QList<std::optional<Result>> results = QList<std::optional<Result>>(items.size());
  qsizetype next = 0;
  int done = 0;
};

template <class Item, class Result>
QCoro::Task<> work(Measurement<Item, Result> &all) {
  while (all.next < all.items.size()) {
    const qsizetype place = all.next++;
    const auto outcome = co_await outcomeOf(all.probe(all.items[place]));
    if (outcome.value) all.results[place] = *outcome.value;
    all.onDone(++all.done);
  }
}

// Those that gave a result, in their order.
template <class Item, class Result>
QCoro::Task<QList<Result>> measure(QList<Item> items, int atOnce, Probe<Item, Result> probe,
                                   std::function<void(int done)> onDone) {
  Measurement<Item, Result> all{items, probe, onDone};
  std::vector<QCoro::Task<>> workers;
  for (int i = 0; i < std::min<qsizetype>(atOnce, items.size()); ++i) workers.push_back(work(all));
  for (QCoro::Task<> &worker : workers) co_await worker;
  QList<Result> found;
  for (const auto &result : all.results)
    if (result) found.append(*result);
  co_return found;
}

}  // namespace

std::optional<QString> randomAddressInRange(const QString &range, const std::function<quint32(quint32 end)> &random) {
  const QStringList parts = range.split('/');
  const auto base = ipv4FromText(parts[0]);
  bool isNumber = false;
  const int prefix = parts.value(1).toInt(&isNumber);
  if (parts.size() != 2 || !base || !isNumber || prefix < 8 || prefix > 31) return {};
  const quint32 size = 1u << (32 - prefix);
  const quint32 address = *base + (size <= 2 ? 0 : 1 + random(size - 2));  // neither the first nor the last
  return QStringLiteral("%1.%2.%3.%4")
      .arg(address >> 24)
      .arg(address >> 16 & 255)
      .arg(address >> 8 & 255)
      .arg(address & 255);
}

QCoro::Task<CloudflareOptimizeConfig> CloudflareIpOptimizer::loadOptimizeConfig() const {
  const auto payload = co_await outcomeOf(m_probes.loadPayload());
  co_return parseOptimizeConfig(payload.value.value_or(Json()));
}

// Until there are enough, or the ranges have no new ones.
void CloudflareIpOptimizer::fillFromRanges(QStringList &addresses, const QStringList &ranges, int count) const {
  for (qsizetype before = -1; before != addresses.size();) {
    before = addresses.size();
    for (const QString &range : ranges) {
      if (addresses.size() >= count) return;
      const auto address = randomAddressInRange(range.trimmed(), m_probes.random);
      if (address && !addresses.contains(*address)) addresses.append(*address);
    }
  }
}

QCoro::Task<QStringList> CloudflareIpOptimizer::generateCandidates(CloudflareOptimizeConfig config) const {
  const auto resolved = co_await outcomeOf(m_probes.resolveHost());
  QStringList candidates = config.candidateIps + resolved.value.value_or(QStringList());
  candidates.removeDuplicates();
  if (candidates.size() < config.candidateCount) {
    const auto ranges = co_await outcomeOf(m_probes.loadRanges());
    fillFromRanges(candidates, ranges.value.value_or(QString()).split('\n'), config.candidateCount);
  }
  co_return candidates.mid(0, config.candidateCount);
}

QCoro::Task<std::optional<CloudflareIpResult>> CloudflareIpOptimizer::testLatency(QString ip) const {
  const auto latency = co_await m_probes.latency(ip);
  if (!latency) co_return std::nullopt;
  co_return CloudflareIpResult{.ip = ip, .latency = *latency};
}

QCoro::Task<std::optional<CloudflareIpResult>> CloudflareIpOptimizer::testDownload(CloudflareIpResult result,
                                                                                   int bytes) const {
  const auto answer = co_await m_probes.download(result.ip, bytes);
  if (!answer) co_return std::nullopt;
  result.bytesPerSecond = answer->bytesPerSecond;
  result.colo = answer->colo;
  co_return result;
}

QCoro::Task<QList<CloudflareIpResult>> CloudflareIpOptimizer::optimize(CloudflareOptimizeConfig config,
                                                                       OnProgress onProgress) const {
  using enum CloudflareOptimizeStage;
  onProgress({});
  const QStringList candidates = co_await generateCandidates(config);
  if (candidates.isEmpty()) co_return {};

  const auto tell = [&](CloudflareOptimizeStage stage, qsizetype total) {
    return [=](int done) { onProgress({done, int(total), stage}); };
  };
  QList<CloudflareIpResult> found = co_await measure<QString, CloudflareIpResult>(
      candidates, latenciesAtOnce, [this](QString ip) { return testLatency(ip); }, tell(latency, candidates.size()));
  std::sort(found.begin(), found.end(), [](const auto &a, const auto &b) { return a.latency < b.latency; });
  found = found.mid(0, downloads);

  const auto load = [this, &config](CloudflareIpResult result) { return testDownload(result, config.downloadBytes); };
  found = co_await measure<CloudflareIpResult, CloudflareIpResult>(found, downloadsAtOnce, load,
                                                                   tell(download, found.size()));
  std::sort(found.begin(), found.end(), [](const auto &a, const auto &b) {
    return std::pair(-a.bytesPerSecond, a.latency) < std::pair(-b.bytesPerSecond, b.latency);
  });
  found = found.mid(0, config.topCount);
  onProgress({int(found.size()), int(found.size()), completed});
  co_return found;
}

// Each target begins with another address, so that they share the load.
QCoro::Task<OrderedMap<QString, QString>> CloudflareIpOptimizer::validateTargets(
    CloudflareOptimizeConfig config, QList<CloudflareIpResult> results) const {
  OrderedMap<QString, QString> hosts;
  for (qsizetype target = 0; target < config.targets.size(); ++target)
    for (qsizetype i = 0; i < results.size(); ++i) {
      const QString ip = results[(target + i) % results.size()].ip;
      if (!co_await m_probes.servesTarget(ip, config.targets[target])) continue;
      hosts.insert(config.targets[target].domain, ip);
      break;
    }
  co_return hosts;
}

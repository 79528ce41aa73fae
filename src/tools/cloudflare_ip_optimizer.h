#pragma once

#include <QCoroTask>
#include <chrono>

#include "cloudflare_optimize_config.h"

enum class CloudflareOptimizeStage { loading, latency, download, completed };

struct CloudflareOptimizeProgress {
  int done = 0;
  int total = 1;
  CloudflareOptimizeStage stage = CloudflareOptimizeStage::loading;
  bool operator==(const CloudflareOptimizeProgress &) const = default;
};

struct CloudflareDownload {
  double bytesPerSecond = 0;
  QString colo = {};  // the data centre, "--" if the answer doesn't tell
};

struct CloudflareIpResult {
  QString ip;
  std::chrono::microseconds latency{0};
  double bytesPerSecond = 0;
  QString colo = {};
};

// Looks for the addresses of the network before the nodes that answer fastest from here.
class CloudflareIpOptimizer {
 public:
  // What it asks of the outside world. A probe gives nothing if the address doesn't serve.
  struct Probes {
    std::function<QCoro::Task<Json>()> loadPayload;         // the remote configuration
    std::function<QCoro::Task<QStringList>()> resolveHost;  // addresses of the host of the speed test
    std::function<QCoro::Task<QString>()> loadRanges;       // one to a line
    std::function<QCoro::Task<std::optional<std::chrono::microseconds>>(QString ip)> latency;
    std::function<QCoro::Task<std::optional<CloudflareDownload>>(QString ip, int bytes)> download;
    std::function<QCoro::Task<bool>(QString ip, CloudflareOptimizeTarget target)> servesTarget;
    std::function<quint32(quint32 end)> random;  // below the end
  };
  explicit CloudflareIpOptimizer(Probes probes) : m_probes(std::move(probes)) {}

  QCoro::Task<CloudflareOptimizeConfig> loadOptimizeConfig() const;

  // The best first.
  using OnProgress = std::function<void(CloudflareOptimizeProgress)>;
  QCoro::Task<QList<CloudflareIpResult>> optimize(CloudflareOptimizeConfig config, OnProgress onProgress) const;

  // For each target that one of the addresses really serves, that address.
  QCoro::Task<OrderedMap<QString, QString>> validateTargets(CloudflareOptimizeConfig config,
                                                            QList<CloudflareIpResult> results) const;

 private:
  QCoro::Task<QStringList> generateCandidates(CloudflareOptimizeConfig config) const;
  QCoro::Task<std::optional<CloudflareIpResult>> testLatency(QString ip) const;
  QCoro::Task<std::optional<CloudflareIpResult>> testDownload(CloudflareIpResult result, int bytes) const;
  void fillFromRanges(QStringList &addresses, const QStringList &ranges, int count) const;

  const Probes m_probes;
};

// None for a range that is unreadable, or too large or too small to choose from.
std::optional<QString> randomAddressInRange(const QString &range, const std::function<quint32(quint32 end)> &random);

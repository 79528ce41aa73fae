#pragma once

#include <QHash>
#include <QUrl>

#include "clock.h"

// Remembers how the operator's hosts fared, so that each request begins with one that will answer: for each list of
// candidates their failures in a row, a pause after them, and the last success. Nothing of it is stored.
//
//   const auto order = registry.orderEndpointCandidates(candidates, {.preferred = address, .probe = true});
//   const auto released = qScopeGuard([&] { registry.releaseProbeLease(order.lease); });
class ApiEndpointRegistry {
 public:
  // The right to try a host that failed before; 0 is none. One operation at a time has it.
  using ProbeLease = quint64;

  struct Wish {
    QUrl preferred = {};                      // first among equals
    std::optional<QList<QUrl>> allowed = {};  // all candidates, if it isn't given
    // Hosts whose pause is over come first, to learn whether they answer again. Only for an operation that goes on to
    // the next host after any failure: one that has a single attempt takes a healthy host.
    bool probe = false;
  };
  struct Order {
    QList<QUrl> endpoints;
    ProbeLease lease = 0;  // for the first of them
  };

  explicit ApiEndpointRegistry(Clock now = &std::chrono::system_clock::now) : m_now(std::move(now)) {}

  // The candidates to try next, the best first.
  Order orderEndpointCandidates(const QList<QUrl> &candidates, const Wish &wish);
  void releaseProbeLease(ProbeLease lease);

  // Only scheme, host and port of the address count. An address that is no candidate is passed over.
  void recordFailure(const QUrl &address, const QList<QUrl> &candidates);
  void recordSuccess(const QUrl &address, const QList<QUrl> &candidates);

 private:
  using Time = std::chrono::system_clock::time_point;

  struct EndpointHealth {
    int consecutiveFailures = 0;
    std::optional<Time> cooldownUntil;
    std::optional<Time> probeLeaseUntil;
    ProbeLease probeLease = 0;
    std::optional<Time> lastSuccessAt;
  };
  struct CandidateSet {
    QString key;
    QHash<QString, EndpointHealth> endpoints;
  };

  struct Place;

  QList<Place> placesOf(const QList<QUrl> &candidates, const Wish &wish);
  EndpointHealth *healthOf(const QUrl &address, const QList<QUrl> &candidates);
  CandidateSet *findSet(const QString &key);

  Clock m_now;
  QList<CandidateSet> m_sets;  // the oldest first
  ProbeLease m_lastLease = 0;
};

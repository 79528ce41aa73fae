#include "endpoint_health.h"

#include <algorithm>

#include "endpoint.h"

using namespace std::chrono_literals;

constexpr auto firstCooldown = 15s;
constexpr auto longestCooldown = 120s;
constexpr auto leaseTime = 45s;
constexpr int countedFailures = 8;
constexpr int keptSets = 32;

// The same for the same endpoints in any order.
static QString setKey(const QList<QUrl> &candidates) {
  QStringList keys;
  for (const QUrl &endpoint : distinctEndpoints(candidates)) keys.append(endpointKey(endpoint));
  keys.sort();
  return keys.join(u'|');
}

struct ApiEndpointRegistry::Place {
  enum Rank { dueForProbe, healthy, untried, recovering, resting };

  QUrl endpoint;
  EndpointHealth health;
  Rank rank = untried;
  bool isLeased = false;
  bool isPreferred = false;
  qsizetype position = 0;

  bool operator<(const Place &other) const {
    if (rank != other.rank) return rank < other.rank;
    if (health.cooldownUntil != other.health.cooldownUntil) return health.cooldownUntil < other.health.cooldownUntil;
    if (rank == healthy && health.lastSuccessAt != other.health.lastSuccessAt)
      return health.lastSuccessAt > other.health.lastSuccessAt;
    if (isPreferred != other.isPreferred) return isPreferred;
    return position < other.position;
  }
};

ApiEndpointRegistry::Order ApiEndpointRegistry::orderEndpointCandidates(const QList<QUrl> &candidates,
                                                                        const Wish &wish) {
  QList<Place> places = placesOf(candidates, wish);
  const auto isLeased = [](const Place &place) { return place.isLeased; };
  // After an outage all hosts may be leased at once, and the operations beside those that probe go on with them.
  if (wish.probe && !std::all_of(places.begin(), places.end(), isLeased)) places.removeIf(isLeased);
  std::sort(places.begin(), places.end());

  Order order;
  for (const Place &place : places) order.endpoints.append(place.endpoint);
  if (!places.isEmpty() && places.first().rank == Place::dueForProbe) {
    EndpointHealth &health = *healthOf(places.first().endpoint, candidates);
    health.probeLeaseUntil = m_now() + leaseTime;
    health.probeLease = order.lease = ++m_lastLease;
  }
  return order;
}

QList<ApiEndpointRegistry::Place> ApiEndpointRegistry::placesOf(const QList<QUrl> &candidates, const Wish &wish) {
  const auto lasts = [now = m_now()](const std::optional<Time> &until, std::chrono::seconds longest) {
    return until > now && *until <= now + longest;  // else the clock was set back
  };
  const CandidateSet *set = findSet(setKey(candidates));
  QList<Place> places;
  for (const QUrl &endpoint : distinctEndpoints(candidates)) {
    if (wish.allowed && !isAmong(*wish.allowed, endpoint)) continue;
    Place place{.endpoint = endpoint, .isPreferred = isSameOrigin(endpoint, wish.preferred), .position = places.size()};
    if (set) place.health = set->endpoints.value(endpointKey(endpoint));
    place.isLeased = lasts(place.health.probeLeaseUntil, leaseTime);
    if (place.isLeased || lasts(place.health.cooldownUntil, longestCooldown))
      place.rank = Place::resting;
    else if (place.health.cooldownUntil)
      place.rank = wish.probe ? Place::dueForProbe : Place::recovering;
    else if (place.health.lastSuccessAt)
      place.rank = Place::healthy;
    places.append(place);
  }
  return places;
}

void ApiEndpointRegistry::releaseProbeLease(ProbeLease lease) {
  if (lease == 0) return;
  for (CandidateSet &set : m_sets)
    for (EndpointHealth &health : set.endpoints)
      if (health.probeLease == lease) {
        health.probeLeaseUntil.reset();
        health.probeLease = 0;
      }
}

void ApiEndpointRegistry::recordFailure(const QUrl &address, const QList<QUrl> &candidates) {
  EndpointHealth *health = healthOf(address, candidates);
  if (!health) return;
  health->consecutiveFailures = std::min(health->consecutiveFailures + 1, countedFailures);
  const auto pause = firstCooldown * (1 << (health->consecutiveFailures - 1));
  health->cooldownUntil = m_now() + std::min<std::chrono::seconds>(pause, longestCooldown);
}

void ApiEndpointRegistry::recordSuccess(const QUrl &address, const QList<QUrl> &candidates) {
  EndpointHealth *health = healthOf(address, candidates);
  if (!health) return;
  health->consecutiveFailures = 0;
  health->cooldownUntil.reset();
  health->lastSuccessAt = m_now();
}

ApiEndpointRegistry::EndpointHealth *ApiEndpointRegistry::healthOf(const QUrl &address, const QList<QUrl> &candidates) {
  if (!isAmong(distinctEndpoints(candidates), address)) return nullptr;
  const QString key = setKey(candidates);
  if (!findSet(key)) {
    if (m_sets.size() == keptSets) m_sets.removeFirst();
    m_sets.append({key, {}});
  }
  return &findSet(key)->endpoints[endpointKey(address)];
}

ApiEndpointRegistry::CandidateSet *ApiEndpointRegistry::findSet(const QString &key) {
  const auto found =
      std::find_if(m_sets.begin(), m_sets.end(), [&](const CandidateSet &set) { return set.key == key; });
  return found == m_sets.end() ? nullptr : &*found;
}

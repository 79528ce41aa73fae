#pragma once

#include <chrono>

#include "hong_kong_candidates.h"
#include "proxy_controller.h"

enum class HongKongSelectionResult { selected, unavailable, failed, cancelled };

// Finds a node for an account that has none yet: a Hong Kong node that answers, else whatever an automatic group takes.
class HongKongChoice {
 public:
  struct Limits {
    std::chrono::milliseconds search = std::chrono::seconds(20);
    std::chrono::milliseconds probe = std::chrono::seconds(6);
  };
  HongKongChoice(const ProxyController::Tools &tools, ProxyController &proxies, QString testUrl)
      : HongKongChoice(tools, proxies, std::move(testUrl), Limits()) {}
  HongKongChoice(const ProxyController::Tools &tools, ProxyController &proxies, QString testUrl, Limits limits);

  // The core uses the node then, and the profile keeps it. Otherwise all is as it was.
  QCoro::Task<HongKongSelectionResult> chooseHongKongNode(Wanted wanted);
  // For who doesn't want to wait for tests. Does nothing where the traffic leads to a node already.
  QCoro::Task<> chooseAutomaticGroup(Wanted wanted);

 private:
  void tell(const char *event, const Json &more = Json::object()) const;
  QList<HongKongCandidate> candidates() const;
  std::optional<HongKongCandidate> automaticGroup() const;
  QCoro::Task<std::optional<HongKongCandidate>> findReachable(Wanted wanted);
  QCoro::Task<bool> probe(QString node, std::chrono::milliseconds limit, Wanted wanted);
  QCoro::Task<> use(HongKongCandidate candidate, Wanted wanted);
  QCoro::Task<> useInTurn(HongKongCandidate candidate, Wanted wanted);

  const ProxyController::Tools m_tools;
  AppState &m_state;
  ProxyController &m_proxies;
  const QString m_testUrl;
  const Limits m_limits;
  Existence m_exists;
};

#pragma once

#include <memory>

#include "deployment.h"
#include "failures.h"
#include "request_failure.h"

// A remote configuration that was proved to be the operator's.
struct VerifiedRemoteConfig {
  Json payload;            // each folder reads its own section
  QByteArray rawEnvelope;  // as it came, to be stored
  QList<QUrl> endpoints;   // the hosts of the backend, in the operator's order
  QUrl source;             // empty for a stored copy
};
using RemoteConfig = std::shared_ptr<const VerifiedRemoteConfig>;

// Throws ApiRemoteConfigException if it can't be trusted or, where they are required, lists no hosts.
RemoteConfig openVerified(const QByteArray &envelope, const Deployment::Backend &keys, bool requireEndpoints,
                          const QUrl &source = {});

// Any failure of a load as the one that pages and events know.
ApiRemoteConfigException toRemoteConfigException(const std::exception_ptr &failure, const RequestFacts &request = {});

// Of several failures the one that says most; the first if they say the same.
bool isMoreSevere(const ApiRemoteConfigException &failure, const ApiRemoteConfigException &than);

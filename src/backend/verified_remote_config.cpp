#include "verified_remote_config.h"

#include "config_envelope.h"
#include "endpoint.h"
#include "request_failure.h"

using Kind = ApiRemoteConfigFailure;

static int severityOf(Kind kind) {
  switch (kind) {
    case Kind::configuration:
      return 0;
    case Kind::http:
      return 1;
    case Kind::timeout:
      return 2;
    case Kind::dns:
      return 3;
    case Kind::endpointsEmpty:
      return 4;
    case Kind::decrypt:
      return 5;
    case Kind::signature:
      return 6;
  }
  return 0;
}

// What events and pages tell of it; a network failure keeps its own kind.
static ApiNetworkFailure networkKindOf(Kind kind, ApiNetworkFailure own) {
  switch (kind) {
    case Kind::decrypt:
      return ApiNetworkFailure::configDecrypt;
    case Kind::signature:
      return ApiNetworkFailure::configSignature;
    case Kind::endpointsEmpty:
      return ApiNetworkFailure::noEndpoints;
    case Kind::configuration:
      return ApiNetworkFailure::configuration;
    default:
      return own;
  }
}

static Kind kindOf(const std::exception_ptr &failure, ApiNetworkFailure network) {
  try {
    std::rethrow_exception(failure);
  } catch (const ApiRemoteConfigException &config) {
    return config.kind;
  } catch (...) {
    return network == ApiNetworkFailure::timeout ? Kind::timeout
           : network == ApiNetworkFailure::dns   ? Kind::dns
                                                 : Kind::http;
  }
}

RemoteConfig openVerified(const QByteArray &envelope, const Deployment::Backend &keys, bool requireEndpoints,
                          const QUrl &source) {
  auto config = std::make_shared<VerifiedRemoteConfig>();
  try {
    config->payload = openRemoteConfigEnvelope(envelope, keys);
    const bool isOperators =
        config->payload.is_array() || config->payload.value("Authentication", Json()) == Json(keys.authentication);
    if (!isOperators) throw FormatError("Remote config authentication failed");
  } catch (const RemoteConfigEnvelopeError &failure) {
    const bool isForged = failure.reason == RemoteConfigCipherFailure::keyMismatch ||
                          failure.reason == RemoteConfigCipherFailure::signature;
    throw ApiRemoteConfigException(isForged ? Kind::signature : Kind::decrypt, {.endpoint = source},
                                   std::current_exception());
  } catch (const std::exception &) {
    throw ApiRemoteConfigException(Kind::decrypt, {.endpoint = source}, std::current_exception());
  }
  config->rawEnvelope = envelope;
  config->endpoints = parseHostLists(config->payload);
  config->source = source;
  if (requireEndpoints && config->endpoints.isEmpty())
    throw ApiRemoteConfigException(Kind::endpointsEmpty, {.endpoint = source});
  return config;
}

ApiRemoteConfigException toRemoteConfigException(const std::exception_ptr &failure, const RequestFacts &request) {
  RequestFacts facts = request;
  facts.stage = "remote_config";
  NetworkFailure network = classifyNetworkFailure(failure, facts);
  const Kind kind = kindOf(failure, network.kind);
  network.kind = networkKindOf(kind, network.kind);
  network.preSendCertificateFailure = false;
  return ApiRemoteConfigException(
      kind, {.httpStatus = network.httpStatus, .endpoint = request.endpoint, .networkFailure = network}, failure);
}

bool isMoreSevere(const ApiRemoteConfigException &failure, const ApiRemoteConfigException &than) {
  return severityOf(failure.kind) > severityOf(than.kind);
}

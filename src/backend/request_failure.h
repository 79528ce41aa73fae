#pragma once

#include <QUrl>

#include "json.h"
#include "records/network_failure.h"

// Why a request failed, and what follows from that.

// What the caller knows of the request.
struct RequestFacts {
  QString stage;
  QString attemptId = {};
  std::optional<qint64> elapsedMs = {};
  std::optional<int> httpStatus = {};
  QUrl endpoint = {};
};

// None if the failure didn't come from the network, such as an answer that can't be read.
std::optional<NetworkFailure> networkFailureOf(const std::exception_ptr &failure);

// Any failure as a record for events and messages.
NetworkFailure classifyNetworkFailure(const std::exception_ptr &failure, const RequestFacts &facts);

// As fields of an event.
Json toLogFields(const NetworkFailure &failure);

// The certificate was refused before anything was sent. From then on only https hosts may be asked.
bool isPreSendCertificateFailure(const NetworkFailure &failure);

// Whether another host may know better. It also counts against the host.
bool isRetryableAtNextEndpoint(const NetworkFailure &failure);

// Whether the server can't have got the request.
bool isPreSendFailure(const NetworkFailure &failure);

// Whether it can't have taken effect: the server never got it, or has no such service at this address or at present.
bool isUnserved(const NetworkFailure &failure);

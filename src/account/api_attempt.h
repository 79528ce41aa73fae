#pragma once

#include "failures.h"
#include "http_client.h"
#include "request_trace.h"

// A part of the way into an account: what the event log is told of it, and the user if it fails.
class ApiAttempt {
 public:
  ApiAttempt(const QString &stage, const QUrl &endpoint) : m_trace(stage, endpoint, Json::object()) {}

  void record(const QString &outcome, const Json &details = Json::object()) const {
    m_trace.recordEnd("auth.api.attempt." + outcome, details);
  }

  // The failure with a text for the user; one that has a text keeps it. A SupersededRequest is thrown on.
  XboardAuthException failed(const std::exception_ptr &failure, XboardAuthFailure kind) const;
  XboardAuthException failed(const XboardAuthException &failure, const Json &details = Json::object()) const;

  // An answer that says that the host has trouble, and nothing of the account.
  XboardAuthException outage(XboardAuthFailure kind, const QString &text, int httpStatus) const;

 private:
  XboardAuthException withText(const std::exception_ptr &failure, XboardAuthFailure kind) const;

  RequestTrace m_trace;
};

// A success must be an object. What else a host that has trouble sends doesn't matter.
QCoro::Task<Json> readReply(HttpResponse answer, QString interfaceName);

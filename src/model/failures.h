#pragma once

#include <QUrl>
#include <chrono>
#include <exception>
#include <stdexcept>

#include "records/network_failure.h"

// The failures that more than one folder knows. what() is the text for logs; a text for the user has a member of its
// own. failureType() tells the class's name.

enum class ApiRemoteConfigFailure { dns, timeout, http, decrypt, signature, endpointsEmpty, configuration };

enum class RemoteConfigCipherFailure {
  invalidEnvelope,
  invalidKeyMaterial,
  invalidPayload,
  decryption,
  keyMismatch,
  signature
};

enum class XboardAuthFailure {
  authenticationRejected,
  coreUnavailable,
  invalidResponse,
  noAvailableHost,
  passwordResetRejected,
  rateLimited,
  registrationRejected,
  secureProtocolRejected,
  secureServiceRejected,
  subscriptionRejected,
  subscriptionUnavailable,
  unavailable,
  verificationRejected
};

// A failure whose kinds are told apart by a code, which events record too.
class Failure : public std::runtime_error {
 public:
  const QString &code() const { return m_code; }

 protected:
  Failure(const QString &code, const QString &text) : std::runtime_error(text.toStdString()), m_code(code) {}

 private:
  QString m_code;
};

// What is known of the request behind a failure.
struct FailedRequest {
  std::optional<int> httpStatus;
  QUrl endpoint;
  std::optional<NetworkFailure> networkFailure;
};

// The remote configuration can't be fetched, opened or used.
class ApiRemoteConfigException : public Failure {
 public:
  explicit ApiRemoteConfigException(ApiRemoteConfigFailure kind, FailedRequest request = {},
                                    std::exception_ptr cause = {});

  ApiRemoteConfigFailure kind;
  QString userMessage;
  FailedRequest request;
  std::exception_ptr cause;
};

// A sealed document of the operator (remote configuration, update manifest) can't be opened.
class RemoteConfigEnvelopeError : public FormatError {
 public:
  RemoteConfigEnvelopeError(RemoteConfigCipherFailure reason, const QString &message)
      : FormatError(message), reason(reason) {}

  RemoteConfigCipherFailure reason;
};

// The account API refused or could not be asked.
class XboardAuthException : public Failure {
 public:
  XboardAuthException(XboardAuthFailure kind, const QString &userMessage, FailedRequest request = {});

  XboardAuthFailure kind;
  QString userMessage;
  FailedRequest request;
};

// The secure gateway refused or could not be asked. The server may send codes of its own.
class SubscriptionV2Exception : public Failure {
 public:
  explicit SubscriptionV2Exception(const QString &code, FailedRequest request = {}, const QString &requestRef = {});

  SubscriptionV2Exception withRequestRef(const QString &reference) const;  // keeps one that is there

  FailedRequest request;
  QString requestRef;  // stands for the request in events
};

// The saved sign-in can't be read or written.
class XboardStorageException : public Failure {
 public:
  XboardStorageException(const QString &stage, const QString &code);

  QString stage;
};

// Launch at login can't be read or switched.
class AutoLaunchException : public Failure {
 public:
  explicit AutoLaunchException(const QString &code);
};

// The core refused a call, or its link failed.
class CoreMethodException : public Failure {
 public:
  CoreMethodException(const QString &code, const QString &message, const Json &details = {});

  QString message;
  Json details;
};

// The core could not be started for a caller that needs it.
class CoreStartException : public Failure {
 public:
  explicit CoreStartException(const QString &code, std::exception_ptr cause = {});

  std::exception_ptr cause;
};

// System proxy, DNS or connection could not be put back, so exit or sign-out was called off.
class NetworkCleanupException : public std::runtime_error {
 public:
  explicit NetworkCleanupException(const QString &userMessage)
      : std::runtime_error(userMessage.toStdString()), userMessage(userMessage) {}

  QString userMessage;
};

// A stage of the start failed or took too long. Its text is for the user.
class StartupStageError : public std::runtime_error {
 public:
  // The stage's name is the id of its text, as "读取本地设置".
  StartupStageError(const QString &stage, std::exception_ptr cause);
  StartupStageError(const QString &stage, std::chrono::milliseconds timeout);

  QString stage;
  std::exception_ptr cause;  // none after a time-out
};

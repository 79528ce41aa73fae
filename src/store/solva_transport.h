#pragma once

#include <QUrlQuery>

#include "failures.h"
#include "http_client.h"

struct SolvaPaymentInfo;

enum class SolvaStoreFailure { network, invalidInput, invalidResponse, api, http };

// The store refused, or could not be asked.
class SolvaStoreException : public Failure {
 public:
  explicit SolvaStoreException(SolvaStoreFailure kind, std::optional<qint64> answer = {});

  SolvaStoreFailure kind;
  std::optional<qint64> answer;                     // the store's code for `api`, the HTTP status for `http`
  std::shared_ptr<const SolvaPaymentInfo> payment;  // what it told all the same
};

struct SolvaAnswer {
  int status = 0;
  Json body;  // an object
};

// Speaks with the partner's store. What is sent with a body is sent once.
class SolvaTransport {
 public:
  SolvaTransport(HttpClient &http, QString host, HttpLimits limits)
      : m_http(http), m_host(std::move(host)), m_limits(limits) {}

  // Throws SolvaStoreException unless the store gives an answer that can be read.
  QCoro::Task<SolvaAnswer> send(QString path, QUrlQuery query, std::optional<Json> body = {});

 private:
  HttpClient &m_http;
  const QString m_host;
  const HttpLimits m_limits;
};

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
  std::optional<qint64> answer;  // the store's code for `api`, the HTTP status for `http`
  // What it told all the same.
  Json data = Json::object();
  std::shared_ptr<const SolvaPaymentInfo> payment;
};

struct SolvaAnswer {
  int status = 0;
  Json body;  // an object
  bool isSuccess = false;

  Json data() const { return body.value("data", Json()); }
  SolvaStoreException refusal() const;
  // Throws the refusal if it is one.
  Json expectData() const;
};

// What a reader makes of an answer. One that it can't read is an invalidResponse.
template <class Read>
auto readSolvaAnswer(Read read) {
  try {
    return read();
  } catch (const FormatError &) {
    throw SolvaStoreException(SolvaStoreFailure::invalidResponse);
  }
}

// Speaks with one of the partner's services. What is sent with a body is sent once.
class SolvaTransport {
 public:
  // How this service wants to be spoken with.
  struct Manner {
    HttpLimits limits;
    HttpHeaders headers;
    bool (*isSuccess)(const Json &code);
  };

  SolvaTransport(HttpClient &http, QString host, Manner manner)
      : m_http(http), m_host(std::move(host)), m_manner(std::move(manner)) {}

  // Throws SolvaStoreException unless the store gives an answer that can be read. A body that is null has no content.
  QCoro::Task<SolvaAnswer> send(QString path, QUrlQuery query, std::optional<Json> body = {}, HttpHeaders more = {});

 private:
  HttpClient &m_http;
  const QString m_host;
  const Manner m_manner;
  Existence m_exists;
};

// How accounts and IP services are ordered.
SolvaTransport::Manner mannerOfGoods(bool (*isSuccess)(const Json &code));

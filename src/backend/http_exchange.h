#pragma once

#include <QNetworkReply>
#include <QPointer>
#include <QTimer>

#include "http_client.h"
#include "shared_result.h"

// One request on its way: keeps its limits and gathers the answer.
class HttpExchange : public QObject {
 public:
  HttpExchange(QNetworkReply *reply, const HttpRequest &request);
  ~HttpExchange() override;

  QCoro::Task<HttpResponse> answer() const { return m_answer.join(); }

 private:
  void waitForBytes();
  void receive();
  void takePiece();
  void finish();
  void timeOut(std::chrono::milliseconds limit);
  void cancel();
  void stop(const NetworkFailure &failure);
  HttpResponse response() const;
  NetworkFailure limits() const;
  NetworkFailure facts() const;

  QPointer<QNetworkReply> m_reply;
  HttpLimits m_limits;
  BodyTaker m_takeBody;
  QTimer m_phase;  // until it is sent, then from byte to byte
  QTimer m_whole;
  QTimer m_question;
  bool m_sent;
  QByteArray m_body;
  QList<QSslError> m_certificateErrors;
  SharedResult<HttpResponse> m_answer;
};

#pragma once

#include "api_executor.h"
#include "records/account.h"

class AppController;

// The account API, through which pages read and change what belongs to the user.
//
//   const HttpRequest request = authorizedRequest(session, "/api/v1/user/notice/fetch");
//   const HttpResponse answer = co_await m_api.send(request, {.retry = readOnly, .stillWanted = stillOnPage});
//   const Json notices = co_await readApiObject(answer, "公告接口", "公告列表暂时不可用");
class XboardApiClient {
 public:
  // What became of a request that orders or pays. Without an answer, or with one that tells of a fault of the server,
  // it may have taken effect all the same.
  struct Sent : Outcome<HttpResponse> {
    bool mayHaveTakenEffect = false;
  };

  XboardApiClient(HttpClient &http, ApiExecutor &executor, AppController &app)
      : m_http(http), m_executor(executor), m_app(app) {}

  // The request's address names the preferred host; the operation's own stays empty. See ApiExecutor::run.
  QCoro::Task<HttpResponse> send(HttpRequest request, ApiOperation operation = {});
  // To one host, once. Never throws while this exists; give the request a receive limit that lets a slow payment
  // service answer.
  QCoro::Task<Sent> sendOnce(HttpRequest request, ApiOperation operation = {});

  QCoro::Task<QList<QUrl>> candidates() { return m_executor.candidates(); }
  QCoro::Task<QList<QUrl>> candidatesFor(QUrl host) { return m_executor.candidatesFor(host); }

 private:
  HttpClient &m_http;
  ApiExecutor &m_executor;
  AppController &m_app;
  Existence m_exists;
};

// A GET in the name of the signed-in user, on the host that served him last. The path may have a query.
HttpRequest authorizedRequest(const SignedInSession &session, const QString &path);

// The same request as a POST.
HttpRequest withJson(HttpRequest request, const Json &body);
HttpRequest withForm(HttpRequest request, const QList<std::pair<QString, QString>> &fields);

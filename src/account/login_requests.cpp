#include "login_requests.h"

#include "api_attempt.h"
#include "api_replies.h"
#include "failure_as.h"
#include "gateway_errors.h"
#include "preference_failure.h"
#include "rejection.h"
#include "time_limit.h"

using enum XboardAuthFailure;
using namespace std::chrono_literals;

namespace {

QUrl loginAddress(const QUrl &host) { return host.resolved(QUrl("/api/v1/passport/auth/login")); }

XboardAuthException rejected(XboardAuthFailure kind, const QString &text, const HttpResponse &answer) {
  return {kind, text, {.httpStatus = answer.status, .endpoint = answer.url}};
}

XboardAuthException loginRefusal(const HttpResponse &answer, const Json &reply, const ApiAttempt &attempt) {
  const QString message = extractApiErrorMessage(reply);
  const auto textOr = [&](const QString &text) { return message.isEmpty() ? text : message; };
  const bool concernsAccount = answer.status == 400 || answer.status == 401 || answer.status == 422;
  if (answer.status == 429) return rejected(rateLimited, textOr(qtTrId("登录尝试过于频繁，请稍后再试")), answer);
  if (concernsAccount && !message.isEmpty()) return rejected(authenticationRejected, message, answer);
  return attempt.outage(unavailable, textOr(qtTrId("API 节点暂时不可用")), answer.status);
}

XboardAuthException subscriptionRefusal(const HttpResponse &answer, const Json &reply, const ApiAttempt &attempt) {
  const QString message = extractApiErrorMessage(reply);
  const int status = answer.status;
  const bool concernsSubscription = status >= 400 && status <= 499 && status != 404 && status != 407;
  if (message.isEmpty() || !concernsSubscription)
    return attempt.outage(subscriptionUnavailable, message.isEmpty() ? qtTrId("订阅信息接口暂时不可用") : message,
                          status);
  return rejected(status == 401 || status == 403 ? authenticationRejected : subscriptionRejected, message, answer);
}

SignedInSession readLogin(const QUrl &endpoint, const Json &reply) {
  const auto refuse = [&](const QString &text) {
    throw XboardAuthException(invalidResponse, text, {.endpoint = endpoint});
  };
  const Json data = reply.value("data", Json());
  if (!data.is_object()) refuse(qtTrId("登录成功响应缺少 data 字段"));
  const auto text = [&](const char *key) {
    const Json value = data.value(key, Json());
    return value.is_string() ? jsonToText(value).trimmed() : QString();
  };
  const SignedInSession session{.endpoint = endpoint,
                                .token = text("token"),
                                .authData = text("auth_data"),
                                .isAdmin = readLooseBool(data.value("is_admin", Json())),
                                .extra = {data}};
  if (session.token.isEmpty() || session.authData.isEmpty()) refuse(qtTrId("登录成功响应缺少授权信息"));
  return session;
}

SignedInSession sessionOf(const SecureLoginResult &login) {
  const QUrl endpoint = loginAddress(login.endpoint);
  return {.endpoint = endpoint,
          .token = login.token,
          .authData = login.authData,
          .isAdmin = login.isAdmin,
          .subscription = parseSubscriptionSummary(endpoint, {{"data", login.reply["subscription"]}}),
          .secure = true,
          .extra = {login.reply}};
}

XboardAuthException secureLoginFailure(const std::exception_ptr &failure, const QUrl &endpoint) {
  try {
    std::rethrow_exception(failure);
  } catch (const SubscriptionV2Exception &gateway) {
    return gatewayErrorToUserError(gateway, endpoint);
  } catch (const ApiRemoteConfigException &config) {
    return {unavailable, config.userMessage, config.request};
  } catch (const FormatError &) {
    return {secureProtocolRejected, qtTrId("安全登录配置校验失败"), {.endpoint = endpoint}};
  } catch (const std::system_error &) {  // the device's key or record can't be kept
    return {secureProtocolRejected, preferenceFailure("write", failure).what(), {.endpoint = endpoint}};
  } catch (const std::exception &) {
    return {secureProtocolRejected, qtTrId("安全登录客户端校验失败，请重试或导出日志"), {.endpoint = endpoint}};
  }
}

Json gatewayFields(const std::exception_ptr &failure) {
  if (failureAs<ApiRemoteConfigException>(failure)) return Json::object();
  if (failureAs<FormatError>(failure)) return {{"subscription_v2_code", "invalid_secure_config"}};
  const auto *gateway = failureAs<SubscriptionV2Exception>(failure);
  if (!gateway) return {{"subscription_v2_code", "secure_client_failure"}};
  Json fields{{"subscription_v2_code", gatewayErrorCode(failure)}};
  if (!gateway->requestRef.isEmpty()) fields["request_ref"] = gateway->requestRef;
  return fields;
}

}  // namespace

QCoro::Task<SignedInSession> LoginRequests::login(QString email, QString password, Wanted stillWanted) {
  const Terms terms{stillWanted};
  const LoginPrefill login{email.trimmed(), password};
  const QUrl host = (co_await whileWanted(stillWanted, m_api.candidates())).first();
  if (const auto session = co_await loginThroughGateway(host, login, terms)) co_return *session;
  co_return co_await loginPlainly(host, login, terms);
}

QCoro::Task<std::optional<SignedInSession>> LoginRequests::loginThroughGateway(QUrl host, LoginPrefill login,
                                                                               Terms terms) {
  const ApiAttempt attempt("secure_login", loginAddress(host));
  try {
    const auto answer =
        co_await whileWanted(terms.stillWanted, m_gateway.loginDevice(host, login.email, login.password, terms.budget));
    if (!answer) {
      attempt.record("legacy_fallback");
      co_return std::nullopt;
    }
    const SignedInSession session = sessionOf(*answer);
    detach(m_lastHost.recordSuccess(answer->endpoint));
    attempt.record("succeeded");
    co_return session;
  } catch (const std::exception &) {
    const auto failure = std::current_exception();
    throw attempt.failed(secureLoginFailure(failure, loginAddress(host)), gatewayFields(failure));
  }
}

QCoro::Task<SignedInSession> LoginRequests::loginPlainly(QUrl host, LoginPrefill login, Terms terms) {
  const ApiAttempt attempt("login", loginAddress(host));
  try {
    const HttpRequest request = withForm({.url = loginAddress(host), .headers = {{"Accept", "application/json"}}},
                                         {{"email", login.email}, {"password", login.password}});
    const HttpResponse answer = co_await m_api.send(request, {.retry = preSendOnly,
                                                              .stillWanted = terms.stillWanted,
                                                              .budget = terms.budget,
                                                              .eventFields = {{"operation", "login"}}});
    const Json reply = co_await readReply(answer, qtTrId("登录接口"));
    if (!answer.isSuccess()) throw loginRefusal(answer, reply, attempt);
    const SignedInSession session = co_await withSubscription(readLogin(answer.url, reply), terms);
    attempt.record("succeeded");
    co_return session;
  } catch (const std::exception &) {
    throw attempt.failed(std::current_exception(), unavailable);
  }
}

QCoro::Task<SignedInSession> LoginRequests::restoreSession(SavedSession saved, Wanted stillWanted) {
  const Terms terms{stillWanted};
  const QList<QUrl> hosts = co_await whileWanted(stillWanted, m_api.candidatesFor(saved.endpoint));
  if (hosts.isEmpty()) throw XboardAuthException(noAvailableHost, qtTrId("当前没有可用的 API 节点，无法恢复登录"));
  const Json login{{"token", saved.token}, {"auth_data", saved.authData}, {"is_admin", saved.isAdmin}};
  const SignedInSession session{.endpoint = loginAddress(hosts.first()),
                                .token = saved.token,
                                .authData = saved.authData,
                                .isAdmin = saved.isAdmin,
                                .secure = saved.secure,
                                .extra = {login}};
  if (!session.secure) co_return co_await withSubscription(session, terms);

  const SharedResult<> check(refuseEndedSession(session, terms));
  const SignedInSession restored = co_await withSubscription(session, terms);
  const auto checked = co_await outcomeOf(withTimeLimit(check.join(), 1s));
  if (isRejection(checked.failure)) checked.get();
  co_return restored;
}

// The gateway knows the device alone. That its session was ended elsewhere, only the account API tells.
QCoro::Task<> LoginRequests::refuseEndedSession(SignedInSession session, Terms terms) {
  const HttpRequest request = authorizedRequest(session, "/api/v1/user/info");
  const ApiAttempt attempt("session", request.url);
  const HttpResponse answer =
      co_await m_api.send(request, {.retry = signInRead, .stillWanted = terms.stillWanted, .budget = terms.budget});
  const Json reply = co_await readReply(answer, qtTrId("个人资料接口"));
  if (!answer.isSuccess()) throw subscriptionRefusal(answer, reply, attempt);
}

// The session moves to the host that tells the subscription.
QCoro::Task<SignedInSession> LoginRequests::withSubscription(SignedInSession session, Terms terms) {
  if (session.secure)
    session.subscription = co_await m_summary.load(std::make_shared<const SignedInSession>(session), terms.stillWanted,
                                                   terms.budget, signInRead);
  else
    session.subscription = co_await fetchSubscription(session, terms);
  session.endpoint = loginAddress(session.subscription.endpoint);
  co_return session;
}

// Other than for later reads, a refusal without a word is an outage here: the saved login survives it.
QCoro::Task<AccountSubscription> LoginRequests::fetchSubscription(SignedInSession session, Terms terms) {
  const HttpRequest request = authorizedRequest(session, "/api/v1/user/getSubscribe");
  const ApiAttempt attempt("subscription", request.url);
  try {
    const HttpResponse answer =
        co_await m_api.send(request, {.retry = signInRead, .stillWanted = terms.stillWanted, .budget = terms.budget});
    const Json reply = co_await readReply(answer, qtTrId("订阅信息接口"));
    if (!answer.isSuccess()) throw subscriptionRefusal(answer, reply, attempt);
    co_return parseSubscriptionSummary(answer.url, reply);
  } catch (const std::exception &) {
    throw attempt.failed(std::current_exception(), subscriptionUnavailable);
  }
}

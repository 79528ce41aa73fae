#include "api_attempt.h"

#include "api_replies.h"

XboardAuthException ApiAttempt::failed(const std::exception_ptr &failure, XboardAuthFailure kind) const {
  return failed(withText(failure, kind));
}

XboardAuthException ApiAttempt::failed(const XboardAuthException &failure, const Json &details) const {
  Json fields{{"failure", failure.code()}};
  if (failure.request.httpStatus) fields["http_status"] = *failure.request.httpStatus;
  fields.update(details);
  if (failure.request.networkFailure) fields.update(toLogFields(*failure.request.networkFailure));
  record("failed", fields);
  return failure;
}

XboardAuthException ApiAttempt::withText(const std::exception_ptr &failure, XboardAuthFailure kind) const {
  try {
    std::rethrow_exception(failure);
  } catch (const XboardAuthException &account) {
    return account;
  } catch (const ApiRemoteConfigException &config) {
    return {kind, config.userMessage, config.request};
  } catch (const std::exception &) {
    const NetworkFailure network = classifyNetworkFailure(failure, m_trace.facts());
    const bool isTimeout = network.kind == ApiNetworkFailure::timeout;
    return {kind,
            isTimeout ? qtTrId("API 节点连接超时") : qtTrId("API 节点连接失败"),
            {.httpStatus = network.httpStatus, .endpoint = m_trace.facts().endpoint, .networkFailure = network}};
  }
}

XboardAuthException ApiAttempt::outage(XboardAuthFailure kind, const QString &text, int httpStatus) const {
  RequestFacts facts = m_trace.facts();
  facts.httpStatus = httpStatus;
  return {kind,
          text,
          {.httpStatus = httpStatus, .endpoint = facts.endpoint, .networkFailure = classifyNetworkFailure({}, facts)}};
}

QCoro::Task<Json> readReply(HttpResponse answer, QString interfaceName) {
  if (answer.isSuccess()) co_return co_await readApiObject(answer, interfaceName, {});
  co_return (co_await outcomeOf(readJsonBody(answer))).value.value_or(Json());
}

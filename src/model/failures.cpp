#include "failures.h"

#include "failure_type.h"

static QString textForm(const char *type, const QStringList &values) {
  return QLatin1String(type) + u'(' + values.join(", ") + u')';
}

namespace {
struct RemoteConfigTexts {
  QString code;
  QString userMessage;
};
}  // namespace

static RemoteConfigTexts textsOf(ApiRemoteConfigFailure kind) {
  switch (kind) {
    case ApiRemoteConfigFailure::dns:
      return {"config_dns_failed", qtTrId("API 配置域名解析失败，请检查网络或 DNS")};
    case ApiRemoteConfigFailure::timeout:
      return {"config_timeout", qtTrId("API 配置连接超时，请稍后重试")};
    case ApiRemoteConfigFailure::http:
      return {"config_http_failed", qtTrId("API 配置服务返回异常，请稍后重试")};
    case ApiRemoteConfigFailure::decrypt:
      return {"config_decrypt_failed", qtTrId("API 配置文件解密失败")};
    case ApiRemoteConfigFailure::signature:
      return {"config_signature_failed", qtTrId("API 配置文件签名校验失败")};
    case ApiRemoteConfigFailure::endpointsEmpty:
      return {"api_endpoints_empty", qtTrId("API 配置中没有可用地址")};
    case ApiRemoteConfigFailure::configuration:
      return {"config_not_configured", qtTrId("API 配置地址未设置")};
  }
  return {};
}

ApiRemoteConfigException::ApiRemoteConfigException(ApiRemoteConfigFailure kind, FailedRequest request,
                                                   std::exception_ptr cause)
    : Failure(textsOf(kind).code,
              textForm("ApiRemoteConfigException", {textsOf(kind).code, toText(request.httpStatus)})),
      kind(kind),
      userMessage(textsOf(kind).userMessage),
      request(std::move(request)),
      cause(std::move(cause)) {}

XboardAuthException::XboardAuthException(XboardAuthFailure kind, const QString &userMessage, FailedRequest request)
    : Failure(nameOf(kind), textForm("XboardAuthException", {toText(kind), toText(request.httpStatus)})),
      kind(kind),
      userMessage(userMessage),
      request(std::move(request)) {}

SubscriptionV2Exception::SubscriptionV2Exception(const QString &code, FailedRequest request, const QString &requestRef)
    : Failure(code, textForm("SubscriptionV2Exception", {code})), request(std::move(request)), requestRef(requestRef) {}

SubscriptionV2Exception SubscriptionV2Exception::withRequestRef(const QString &reference) const {
  return SubscriptionV2Exception(code(), request, requestRef.isEmpty() ? reference : requestRef);
}

XboardStorageException::XboardStorageException(const QString &stage, const QString &code)
    : Failure(code, textForm("XboardStorageException", {stage, code})), stage(stage) {}

AutoLaunchException::AutoLaunchException(const QString &code)
    : Failure(code, textForm("AutoLaunchException", {code})) {}

CoreMethodException::CoreMethodException(const QString &code, const QString &message, const Json &details)
    : Failure(code, textForm("CoreMethodException", {code, message, jsonText(details)})),
      message(message),
      details(details) {}

CoreStartException::CoreStartException(const QString &code, std::exception_ptr cause)
    : Failure(code, textForm("CoreStartException", {code})), cause(std::move(cause)) {}

static QString nameOfStage(const QString &stage) { return qtTrId(stage.toUtf8().constData()); }

StartupStageError::StartupStageError(const QString &stage, std::exception_ptr cause)
    : std::runtime_error(qtTrId("启动阶段“%1”失败：%2").arg(nameOfStage(stage), failureText(cause)).toStdString()),
      stage(stage),
      cause(std::move(cause)) {}

StartupStageError::StartupStageError(const QString &stage, std::chrono::milliseconds timeout)
    : std::runtime_error(qtTrId("启动阶段“%1”超过 %2 秒未完成")
                             .arg(nameOfStage(stage), QString::number(timeout.count() / 1000))
                             .toStdString()),
      stage(stage) {}

#include "failures.h"

#include <QTest>

#include "failure_type.h"

class FailuresTest : public QObject {
  Q_OBJECT
 private slots:
  void textFormsAreForLogs_data() {
    QTest::addColumn<std::exception_ptr>("failure");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *name, const auto &failure, const char *text) {
      QTest::newRow(name) << std::make_exception_ptr(failure) << text;
    };
    row("configuration", ApiRemoteConfigException(ApiRemoteConfigFailure::endpointsEmpty),
        "ApiRemoteConfigException(api_endpoints_empty, null)");
    row("account", XboardAuthException(XboardAuthFailure::rateLimited, "请稍后再试", {.httpStatus = 429}),
        "XboardAuthException(XboardAuthFailure.rateLimited, 429)");
    row("core", CoreMethodException("listener_not_ready", "no port", {{"port", 1}}),
        "CoreMethodException(listener_not_ready, no port, {port: 1})");
    row("stage", StartupStageError("读取本地设置", std::make_exception_ptr(FormatError("no object"))),
        "启动阶段“读取本地设置”失败：no object");
    row("slow stage", StartupStageError("读取本地设置", std::chrono::milliseconds(20999)),
        "启动阶段“读取本地设置”超过 20 秒未完成");
  }
  void textFormsAreForLogs() {
    QFETCH(std::exception_ptr, failure);
    QTEST(failureText(failure), "text");
  }

  void aFailureKeepsItsFirstRequest() {
    const SubscriptionV2Exception failure("request_expired", {.httpStatus = 200});
    const auto named = failure.withRequestRef("abc").withRequestRef("def");
    QCOMPARE(named.requestRef, "abc");
    QCOMPARE(named.code(), "request_expired");
    QCOMPARE(named.request.httpStatus, 200);
  }
};
QTEST_GUILESS_MAIN(FailuresTest)
#include "failures_test.moc"

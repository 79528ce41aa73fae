#include "gateway_errors.h"

#include <QTest>

#include "message_catalog.h"
#include "time_limit.h"

class GatewayErrorsTest : public QObject {
  Q_OBJECT
 private slots:
  void eventsGetPlainCodes_data() {
    QTest::addColumn<std::exception_ptr>("failure");
    QTest::addColumn<QString>("code");
    const auto gateway = [](const QString &code) { return std::make_exception_ptr(SubscriptionV2Exception(code)); };
    QTest::newRow("written oddly") << gateway("Rate_Limited ") << "rate_limited";
    QTest::newRow("too long") << gateway(QString(65, 'a')) << "invalid_error_code";
    QTest::newRow("user's data") << gateway("me@example.com") << "invalid_error_code";
    QTest::newRow("format") << std::make_exception_ptr(FormatError("x")) << "invalid_format";
    QTest::newRow("time-out") << std::make_exception_ptr(TimedOut(std::chrono::seconds(1))) << "gateway_unavailable";
    QTest::newRow("core") << std::make_exception_ptr(CoreStartException("core_start_failed")) << "core_start_failed";
    QTest::newRow("other") << std::make_exception_ptr(std::runtime_error("x")) << "unexpected_error";
  }
  void eventsGetPlainCodes() {
    QFETCH(const std::exception_ptr, failure);
    QTEST(gatewayErrorCode(failure), "code");
  }

  void usersGetTheirLanguage() {
    MessageCatalog catalog("zh_CN");
    QCoreApplication::installTranslator(&catalog);
    const auto textFor = [](const QString &code) {
      return gatewayErrorToUserError(SubscriptionV2Exception(code), QUrl()).userMessage;
    };
    QCOMPARE(textFor("invalid_credentials"), "邮箱或密码错误");
    for (const char *language : {"en", "ja", "ru"})
      for (const char *code : {"invalid_credentials", "rate_limited", "device_limit_reached", "device_not_registered",
                               "secure_config_disabled", "subscription_unavailable", "ip_blocked", "request_expired",
                               "invalid_nonce", "gateway_unavailable", "Rate_Limited "}) {
        catalog.setLanguage("zh_CN");
        const QString chinese = textFor(code);
        catalog.setLanguage(language);
        QVERIFY2(textFor(code) != chinese, code);
      }
  }

  void theServiceIsntBlamedForTheUsersOwnNetwork() {
    const auto textFor = [](const NetworkFailure &network) {
      const SubscriptionV2Exception failure("gateway_unavailable", {.networkFailure = network});
      return gatewayErrorToUserError(failure, QUrl()).userMessage;
    };
    using enum ApiNetworkFailure;
    QCOMPARE(textFor({.kind = http, .httpStatus = 200}), "apiFailureSignIn");
    QCOMPARE(textFor({.kind = dns}), "apiFailureDns");
    QCOMPARE(textFor({.kind = http, .httpStatus = 503}), "安全订阅服务暂时不可用，请稍后重试");
    QCOMPARE(textFor({.kind = timeout}), "安全订阅服务暂时不可用，请稍后重试");
  }
};
QTEST_GUILESS_MAIN(GatewayErrorsTest)
#include "gateway_errors_test.moc"

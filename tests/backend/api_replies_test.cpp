#include "api_replies.h"

#include <QTest>

#include "../foundation/result_of.h"
#include "failures.h"

class ApiRepliesTest : public QObject {
  Q_OBJECT
 private slots:
  void tellsWhatTheServerSays_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QByteArray>("body");
    QTest::addColumn<XboardAuthFailure>("kind");
    QTest::addColumn<QString>("message");
    QTest::newRow("rejected") << 401 << QByteArray(R"({"message":" no "})") << XboardAuthFailure::authenticationRejected
                              << "no";
    QTest::newRow("error instead of message")
        << 403 << QByteArray(R"({"message":7,"error":"gone"})") << XboardAuthFailure::authenticationRejected << "gone";
    QTest::newRow("says nothing") << 500 << QByteArray(R"({"message":" "})") << XboardAuthFailure::unavailable
                                  << "fallback";
    QTest::newRow("never stops") << 500 << dumpJson({{"message", QString(5'000'000, 'x')}})
                                 << XboardAuthFailure::unavailable << QString(1000, 'x');
    QTest::newRow("page of a proxy") << 502 << QByteArray("<html>") << XboardAuthFailure::unavailable << "fallback";
    QTest::newRow("page as success") << 200 << QByteArray("<html>") << XboardAuthFailure::invalidResponse
                                     << "接口返回了无法识别的数据";
    QTest::newRow("list") << 200 << QByteArray("[]") << XboardAuthFailure::invalidResponse << "plans返回格式不正确";
  }
  void tellsWhatTheServerSays() {
    QFETCH(const int, status);
    QFETCH(const QByteArray, body);
    try {
      resultOf(readApiObject({.status = status, .body = body}, "plans", "fallback"));
      QFAIL("it was accepted");
    } catch (const XboardAuthException &failure) {
      QTEST(failure.kind, "kind");
      QTEST(failure.userMessage, "message");
    }
  }

  void readsNumbersHoweverTheyCome() {
    const auto none = std::optional<qint64>();
    const auto lenient = [](const char *json) { return readJsonIntLenient(parseJson(json)); };
    QCOMPARE(lenient("7"), 7);
    QCOMPARE(lenient("-7.9"), -7);
    QCOMPARE(lenient("\" 12 \""), 12);
    QCOMPARE(lenient("\"0x1F\""), 31);
    for (const char *unreadable : {"\"12.5\"", "\"\"", "null", "true", "[]", "1e300"})
      QCOMPARE(lenient(unreadable), none);
    QCOMPARE(parseLooseIntOrText(" 42 "), 42);
    QCOMPARE(parseLooseIntOrText("0x1F"), none);
  }

  void readsTimesHoweverTheyCome() {
    const auto none = std::optional<qint64>();
    QCOMPARE(parseEpochSeconds(100'000'000'000), 100'000'000'000);
    QCOMPARE(parseEpochSeconds(100'000'000'001), 100'000'000);
    QCOMPARE(parseEpochSeconds("1700000000123"), 1'700'000'000);
    QCOMPARE(parseEpochSeconds("2024-03-01T08:00:00Z"), 1'709'280'000);
    QCOMPARE(parseEpochSeconds("2024-03-01 10:00:00+02:00"), 1'709'280'000);
    for (const Json &unreadable : {Json(0), Json(-5), Json("soon"), Json(""), Json()})
      QCOMPARE(parseEpochSeconds(unreadable), none);
  }
};

QTEST_GUILESS_MAIN(ApiRepliesTest)
#include "api_replies_test.moc"

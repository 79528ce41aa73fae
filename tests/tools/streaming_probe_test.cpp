#include <QCoroTimer>
#include <QFloat16>
#include <QTest>

#include "../foundation/result_of.h"
#include "http_client.h"
#include "streaming_probe_runner.h"
#include "waiting.h"

using namespace std::chrono_literals;

using enum StreamingUnlockStatus;
using Reason = StreamingUnlockFailureReason;

class StreamingProbeTest : public QObject {
  Q_OBJECT

  // What a service answers, page by page; a status below 0 is silence. The last answer holds for all further requests.
  using Answers = QHash<QString, QList<StreamingProbeResponse>>;

  static QCoro::Task<StreamingProbeResponse> answer(std::shared_ptr<Answers> answers, QUrl address) {
    QList<StreamingProbeResponse> &left = (*answers)[address.path()];
    StreamingProbeResponse response = left.value(0);
    if (left.size() > 1) left.removeFirst();
    if (response.status < 0) throw HttpFailure({.kind = ApiNetworkFailure::timeout});
    if (response.address.isEmpty()) response.address = address;
    co_return response;
  }

 private slots:
  void whatAServicesAnswersMean_data() {
    QTest::addColumn<StreamingPlatform>("platform");
    QTest::addColumn<Answers>("answers");
    QTest::addColumn<StreamingProbeResult>("result");
    const auto row = [](const char *name, StreamingPlatform platform, const Answers &answers,
                        StreamingProbeResult result) {
      result.platform = platform;
      QTest::newRow(name) << platform << answers << result;
    };
    using enum StreamingPlatform;
    const StreamingProbeResponse fine{200}, gone{404}, broken{503}, silence{-1};
    const QString title = "/title/81215567";
    row("fine", netflix, {{"/", {{200, "", QUrl("https://film.test/hk-en/")}}}, {title, {fine}}},
        {.status = unlocked, .region = "HK"});
    row("refused at once", netflix, {{"/", {{451}}}, {title, {fine}}}, {.status = restricted});
    row("refused later", netflix, {{"/", {fine}}, {title, {{451}}}}, {.status = restricted});
    row("without the deeper page", netflix, {{"/", {fine}}, {title, {gone}}}, {.status = reachable});
    row("which breaks", netflix, {{"/", {{200, "https://film.test/jp/"}}}, {title, {broken}}},
        {.status = reachable, .region = "JP", .reason = Reason::service});
    row("which is silent", netflix, {{"/", {fine}}, {title, {silence}}},
        {.status = reachable, .reason = Reason::timeout});
    row("broken", netflix, {{"/", {broken}}, {title, {fine}}}, {.reason = Reason::service});
    row("only for a moment", netflix, {{"/", {broken, fine}}, {title, {silence, fine}}}, {.status = unlocked});
    row("silent", tikTok, {{"/", {silence}}}, {.reason = Reason::timeout});
    row("without a status", tikTok, {{"/", {{0}}}}, {.reason = Reason::network});
    row("by its address", gemini, {{"/", {{200, "", QUrl("https://ai.test/Unsupported-Country")}}}},
        {.status = restricted});
    row("region in the page", youtubePremium,
        {{"/", {{200, R"({"gl":"US","countryCode" : "DE"})"}}}, {"/premium", {fine}}},
        {.status = unlocked, .region = "DE"});
    row("region behind a language", disneyPlus, {{"/", {{200, "", QUrl("https://film.test/en-gb/home")}}}},
        {.status = unlocked, .region = "GB"});
  }
  void whatAServicesAnswersMean() {
    QFETCH(StreamingPlatform, platform);
    QFETCH(Answers, answers);
    const auto served = std::make_shared<Answers>(answers);
    const StreamingProbeRunner runner(
        {{platform, {"https://film.test", "film.test"}}}, [=](QUrl address) { return answer(served, address); }, 1ms);
    QTEST(resultOf(runner.probeService(platform)), "result");
  }

  void twoAreAskedAtATime() {
    int running = 0, most = 0;
    const auto fetch = [&](QUrl) -> QCoro::Task<StreamingProbeResponse> {
      most = std::max(most, ++running);
      co_await QCoro::sleepFor(5ms);
      --running;
      co_return StreamingProbeResponse{200};
    };
    QList<StreamingPlatform> told;
    using enum StreamingPlatform;
    resultOf(StreamingProbeRunner({}, fetch, 1ms).probeAll({chatGpt, gemini, claude}, [&](const auto &result) {
      told.append(result.platform);
    }));
    QCOMPARE(told.size(), 3);
    QCOMPARE(most, 2);
  }
};
QTEST_GUILESS_MAIN(StreamingProbeTest)
#include "streaming_probe_test.moc"

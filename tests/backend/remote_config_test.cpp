#include "remote_config.h"

#include <QTest>

#include "../foundation/test_server.h"
#include "../state/program_home.h"
#include "test_operator.h"

using namespace std::chrono_literals;

class RemoteConfigTest : public QObject {
  Q_OBJECT

  const TestOperator us;
  const TestOperator forger;
  const QUrl hostA{"https://a.example.com"};
  const QUrl hostB{"https://b.example.com"};

  // One start of the program.
  struct Start {
    Start(const ProgramHome &home, const Deployment::Backend &deployment)
        : preferences(home.paths()),
          config(http, preferences, queue, deployment, home.file("emergency.json"), [this] { return now; }) {}

    ~Start() { resultOf(preferences.pendingWrites()); }

    std::chrono::system_clock::time_point now{1000h};
    Preferences preferences;
    ForegroundActionQueue queue;
    HttpClient http{&goDirect};
    RemoteConfigService config;
  };

  static QStringList sourcesOf(std::initializer_list<const TestServer *> servers) {
    QStringList texts;
    for (const TestServer *server : servers) texts.append(server->url("/config.json").toString());
    return texts;
  }
  static QUrl hostIn(const RemoteConfig &config) { return config->endpoints.value(0); }

 private slots:
  void findsASourceThatAnswers_data() {
    QTest::addColumn<TestServer::Answer>("first");
    QTest::newRow("silent") << TestServer::Answer(staySilent);
    QTest::newRow("hangs up") << TestServer::Answer(hangUp);
    QTest::newRow("503") << answerWith(503, "");
    QTest::newRow("forged") << answerWith(200, forger.publish({hostB}));
    QTest::newRow("no hosts") << answerWith(200, us.publish({}));
    QTest::newRow("moved") << answerWith(302, "", "Location: /elsewhere\r\n");
  }
  void findsASourceThatAnswers() {
    QFETCH(const TestServer::Answer, first);
    const ProgramHome home;
    TestServer bad(first);
    TestServer good(answerWith(200, us.publish({hostA})));
    Start start(home, us.deployment(sourcesOf({&bad, &good})));
    const RemoteConfig config = resultOf(start.config.load({.requireEndpoints = true}));
    QCOMPARE(hostIn(config), hostA);
    QCOMPARE(good.requests.size(), 1);
  }

  void servesACopyWhileNoSourceAnswers() {
    const ProgramHome home;
    TestServer source(answerWith(200, us.publish({hostA})));
    const Deployment::Backend deployment = us.deployment(sourcesOf({&source}));
    replaceFile(home.file("emergency.json"), us.publish({hostB}));
    {
      source.setAnswer(answerWith(200, forger.publish({hostA})));
      Start first(home, deployment);
      QCOMPARE(hostIn(resultOf(first.config.inUse())), hostB);
    }
    source.setAnswer(answerWith(200, us.publish({hostA})));
    {
      Start online(home, deployment);
      QCOMPARE(hostIn(resultOf(online.config.load())), hostA);
      resultOf(online.preferences.pendingWrites());
    }
    source.setAnswer(hangUp);
    {
      Start offline(home, deployment);
      QCOMPARE(hostIn(resultOf(offline.config.inUse())), hostA);
    }
    // Somebody changed the stored copy.
    QByteArray stored = home.preferences();
    const qsizetype place = stored.indexOf("ciphertext") + 20;
    stored[place] = stored[place] == 'A' ? 'B' : 'A';
    home.writePreferences(stored);
    Start tampered(home, deployment);
    QCOMPARE(hostIn(resultOf(tampered.config.inUse())), hostB);
  }

  void failsWithTheWorstReasonWithoutAnyCopy() {
    const ProgramHome home;
    TestServer broken(answerWith(500, ""));
    TestServer forged(answerWith(200, forger.publish({hostA})));
    Start start(home, us.deployment(sourcesOf({&broken, &forged})));
    try {
      resultOf(start.config.inUse());
      QFAIL("there is no configuration");
    } catch (const ApiRemoteConfigException &failure) {
      QCOMPARE(failure.kind, ApiRemoteConfigFailure::signature);
      QCOMPARE(failure.request.networkFailure->kind, ApiNetworkFailure::configSignature);
    }
  }

  void asksOnceForAllAndRestsAfterAFailure() {
    const ProgramHome home;
    TestServer source(answerWith(200, us.publish({hostA})));
    Start start(home, us.deployment(sourcesOf({&source})));
    const SharedResult<RemoteConfig> first(start.config.load());
    const SharedResult<RemoteConfig> second(start.config.load({.requireEndpoints = true}));
    QCOMPARE(resultOf(first.join()), resultOf(second.join()));
    resultOf(start.config.load());
    QCOMPARE(source.requests.size(), 1);

    start.now += 6min;
    source.setAnswer(answerWith(404, ""));
    QVERIFY_THROWS_EXCEPTION(ApiRemoteConfigException, resultOf(start.config.load()));
    QCOMPARE(source.requests.size(), 4);
    start.now += 29s;
    QVERIFY_THROWS_EXCEPTION(ApiRemoteConfigException, resultOf(start.config.load()));
    QCOMPARE(source.requests.size(), 4);
    QCOMPARE(hostIn(resultOf(start.config.inUse())), hostA);

    source.setAnswer(answerWith(200, us.publish({hostB})));
    QCOMPARE(hostIn(resultOf(start.config.load({.forceRefresh = true}))), hostB);
    QVERIFY(source.requests.last().contains("_tarsil_refresh="));
  }

  void staysQuietInTheBackground() {
    const ProgramHome home;
    TestServer source(answerWith(200, us.publish({hostA})));
    Start start(home, us.deployment(sourcesOf({&source})));
    resultOf(start.config.load());
    start.now += 6min;
    start.queue.setWindowActive(false);
    for (int use = 0; use < 3; ++use) QCOMPARE(hostIn(resultOf(start.config.load())), hostA);
    QCOMPARE(source.requests.size(), 1);
    start.queue.setWindowActive(true);
    QTRY_COMPARE(source.requests.size(), 2);
  }

  void keepsWhatItHandsOut() {
    const ProgramHome home;
    TestServer source(answerWith(200, us.publish({hostA})));
    Start start(home, us.deployment(sourcesOf({&source})));
    for (int use = 0; use < 4; ++use) resultOf(start.config.load());
    QCOMPARE(source.requests.size(), 1);
  }

  void endsQuietlyWithTheProgram() {
    const ProgramHome home;
    TestServer silent(staySilent);
    auto start = std::make_unique<Start>(home, us.deployment(sourcesOf({&silent})));
    const SharedResult<RemoteConfig> load(start->config.load());
    start.reset();
    QVERIFY_THROWS_EXCEPTION(SupersededRequest, resultOf(load.join()));
  }
};

QTEST_GUILESS_MAIN(RemoteConfigTest)
#include "remote_config_test.moc"

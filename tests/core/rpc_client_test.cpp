#include "rpc_client.h"

#include <unistd.h>

#include <QFileInfo>
#include <QProcess>
#include <QTest>

#include "../foundation/result_of.h"
#include "core_peer.h"

using namespace std::chrono_literals;

static QString ended(const Outcome<std::optional<Json>> &call) {
  try {
    const std::optional<Json> reply = call.get();
    return reply ? dumpJson(*reply) : "no reply";
  } catch (const CoreMethodException &failure) {
    return failure.what();
  }
}

class RpcClientTest : public QObject {
  Q_OBJECT
 private slots:
  void init() {
    m_server = std::make_unique<IpcServer>(socketPath());
    m_client = std::make_unique<CoreRpcClient>(*m_server);
    connectPeer();
  }
  void cleanup() {
    m_client.reset();
    m_server.reset();
  }

  void everyCallEnds_data() {
    QTest::addColumn<QByteArrayList>("answers");  // as they pass the socket
    QTest::addColumn<QString>("outcome");
    const auto message = &CorePeer::message;
    const QByteArray good = message(R"({"id":"1","result":{"up":5}})");
    QByteArrayList pieces;
    for (const char byte : good) pieces.append(QByteArray(1, byte));
    const QByteArray large = "[\"" + QByteArray(3'000'000, 'x') + "\"]";

    QTest::newRow("at once") << QByteArrayList{good} << R"({"up":5})";
    QTest::newRow("in pieces") << pieces << R"({"up":5})";
    QTest::newRow("large") << QByteArrayList{message(R"({"id":"1","result":)" + large + "}")} << QString(large);
    QTest::newRow("twice") << QByteArrayList{good + message(R"({"id":"1","result":2})")} << R"({"up":5})";
    QTest::newRow("null isn't silence") << QByteArrayList{message(R"({"id":"1","result":null})")} << "null";
    QTest::newRow("never") << QByteArrayList() << "no reply";
    QTest::newRow("for another call") << QByteArrayList{message(R"({"id":"7","result":1})")} << "no reply";
    QTest::newRow("after nonsense") << QByteArrayList{message("{"),
                                                      message("[1]"),
                                                      message("\xff"),
                                                      message(R"({"method":"nonsense"})"),
                                                      message(R"({"id":1,"result":1})"),
                                                      message("[[[{}"),
                                                      good}
                                    << R"({"up":5})";
    QTest::newRow("refused") << QByteArrayList{message(
                                    R"({"id":"1","error":{"code":"c","message":"m","details":[1]}})")}
                             << "CoreMethodException(c, m, [1])";
    QTest::newRow("error that is none") << QByteArrayList{message(R"({"id":"1","result":3,"error":"x"})")} << "3";
    QTest::newRow("half a message") << QByteArrayList{good.first(9), "(close)"}
                                    << "CoreMethodException(transport_disconnected, Core transport disconnected, null)";
    QTest::newRow("empty message")
        << QByteArrayList{message("")}
        << "CoreMethodException(transport_error, Core transport failed, IPC error: a message of 0 bytes)";
    QTest::newRow("too large")
        << QByteArrayList{QByteArray("\1\0\0\4", 4)}
        << "CoreMethodException(transport_error, Core transport failed, IPC error: a message of 67108865 bytes)";
  }
  void everyCallEnds() {
    QFETCH(QByteArrayList, answers);
    QFETCH(QString, outcome);
    const CoreCallTime time = outcome == "no reply" ? CoreCallTime{100ms} : CoreCallTime();
    const SharedResult<std::optional<Json>> call(m_client->call(CoreMethod::getTraffic, true, time));
    QTRY_COMPARE(m_peer->requests, QList{parseJson(R"({"id":"1","method":"getTraffic","arguments":true})")});
    for (const QByteArray &answer : answers) {
      if (answer == "(close)") m_peer->disconnectFromServer();
      m_peer->write(answer);
      m_peer->flush();
      QCoreApplication::processEvents();
    }
    QCOMPARE(ended(resultOf(outcomeOf(call.join()))), outcome);

    // Whatever came, the next call works.
    if (!m_server->connection()) connectPeer();
    const SharedResult<std::optional<Json>> next(m_client->call(CoreMethod::getMemory));
    QTRY_VERIFY(!m_peer->requests.isEmpty() && m_peer->requests.last()["id"] == "2");
    m_peer->say(R"({"id":"1","result":"late"})");
    m_peer->say(R"({"id":"2","result":"next"})");
    QCOMPARE(ended(resultOf(outcomeOf(next.join()))), R"("next")");
  }

  void aCoreThatHasJustEndedFailsItsCalls() {
    const SharedResult<std::optional<Json>> before(m_client->call(CoreMethod::getMemory));
    m_peer->abort();
    const SharedResult<std::optional<Json>> after(m_client->call(CoreMethod::getMemory));
    for (const auto &call : {before, after})
      QCOMPARE(ended(resultOf(outcomeOf(call.join()))),
               "CoreMethodException(transport_disconnected, Core transport disconnected, null)");
  }

  void aCallWaitsForTheCore() {
    m_peer->disconnectFromServer();
    QTRY_VERIFY(!m_server->connection());
    const SharedResult<std::optional<Json>> call(m_client->call(CoreMethod::getMemory));
    connectPeer();
    QTRY_COMPARE(m_peer->requests.size(), 1);
    m_peer->say(R"({"id":"1","result":4})");
    QCOMPARE(ended(resultOf(outcomeOf(call.join()))), "4");
  }

  void aBusyCoreGetsMoreTimeButNotForEver() {
    QElapsedTimer time;
    time.start();
    const SharedResult<std::optional<Json>> call(m_client->call(CoreMethod::getProxies, {}, {100ms, 150ms}));
    while (!call.isReady()) {
      m_peer->say(R"({"id":"99","result":null})");
      QTest::qWait(10);
    }
    QCOMPARE(ended(resultOf(outcomeOf(call.join()))), "no reply");
    QVERIFY2(time.elapsed() >= 150 && time.elapsed() < 1000, qPrintable(QString::number(time.elapsed())));
  }

  void eventsKeepTheirOrder() {
    QStringList events;
    connect(m_client.get(), &CoreRpcClient::eventReceived, [&](const CoreEvent &event) {
      events.append(nameOf(event.type) + QString::number(dumpJson(event.data).size()));
    });
    const QByteArray large(500'000, 'x');
    m_peer->say(R"({"method":"message","arguments":[{"type":"crash","data":")" + large + R"("},3,{"type":"new"},{}]})");
    m_peer->say(R"({"method":"message","arguments":{"type":"loaded","data":"p"}})");
    QTRY_COMPARE(events, QStringList({"crash500002", "loaded3"}));
  }

  void onlyTheUserReachesTheSocket() {
    QVERIFY(!QFile::exists(m_server->path()));  // the core is there
    m_server->listen();
    const auto others =
        QFile::ReadGroup | QFile::WriteGroup | QFile::ExeGroup | QFile::ReadOther | QFile::WriteOther | QFile::ExeOther;
    QVERIFY(QFile::exists(m_server->path()));
    QVERIFY(!(QFileInfo(m_server->path()).permissions() & others));
  }

  void strangersAreTurnedAway() {
    if (geteuid() != 0) QSKIP("only root can act as another user");
    m_server->listen();
    QFile::setPermissions(QFileInfo(m_server->path()).path(), QFile::Permissions(0x7777));
    QFile::setPermissions(m_server->path(), QFile::Permissions(0x7777));
    QProcess stranger;
    stranger.start("/usr/bin/setpriv",
                   {"--reuid=65534", "--clear-groups", "/usr/bin/python3", "-c",
                    "import socket, sys; s = socket.socket(socket.AF_UNIX); s.connect(sys.argv[1]); print(s.recv(1))",
                    m_server->path()});
    QTRY_COMPARE(stranger.state(), QProcess::NotRunning);
    QCOMPARE(stranger.readAllStandardOutput(), "b''\n");
    QVERIFY(!m_server->connection());
  }

  void aClosedClientRefusesCalls() {
    const SharedResult<std::optional<Json>> waiting(m_client->call(CoreMethod::getMemory));
    m_client->close();
    const QString closed = "CoreMethodException(transport_disconnected, Core RPC client is closed, null)";
    QCOMPARE(ended(resultOf(outcomeOf(waiting.join()))), closed);
    QCOMPARE(ended(resultOf(outcomeOf(m_client->call(CoreMethod::getMemory)))), closed);
  }

 private:
  void connectPeer() {
    m_server->listen();
    m_peer = std::make_unique<CorePeer>(m_server->path());
    QVERIFY(QTest::qWaitFor([this] { return m_server->connection().has_value(); }));
  }

  std::unique_ptr<IpcServer> m_server;
  std::unique_ptr<CoreRpcClient> m_client;
  std::unique_ptr<CorePeer> m_peer;
};
QTEST_GUILESS_MAIN(RpcClientTest)
#include "rpc_client_test.moc"

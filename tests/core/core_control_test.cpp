#include "core_control.h"
#include "records/settings.h"
#include "sandbox_core.h"

using namespace std::chrono_literals;

class CoreControlTest : public QObject {
  Q_OBJECT
 private slots:
  void init() {
    m_core = std::make_unique<SandboxCore>();
    m_state = std::make_unique<AppState>(Config(), SystemFacts{.osVersion = 14});
    beginWith(10s);
    m_toasts.clear();
  }

  void theCoreIsReadyOnceItHasStarted() {
    for (const char *name : {"GEOIP.dat", "ASN.mmdb"}) replaceFile(m_core->file("shipped/") + name, "shipped");
    replaceFile(m_core->paths.homeDirectoryPath() + "/GEOIP.dat", "newer");
    QCOMPARE(start(), "connected");
    QCOMPARE(m_core->calls(), QStringList({"getIsInit", "initClash"}));
    QCOMPARE(m_core->argumentsOf("initClash"),
             Json({{"home-dir", m_core->paths.homeDirectoryPath().toStdString()}, {"version", 14}}));
    QCOMPARE(QDir(m_core->paths.homeDirectoryPath()).entryList(QDir::Files), QStringList({"ASN.mmdb", "GEOIP.dat"}));
    QCOMPARE(readFile(m_core->paths.homeDirectoryPath() + "/GEOIP.dat"), QByteArray("newer"));

    QCOMPARE(start(), "connected");
    QCOMPARE(m_core->calls().size(), 2);
    resultOf(m_control->restartCore());
    QCOMPARE(m_core->calls().size(), 4);
    resultOf(m_control->stop());
    QCOMPARE(m_state->coreStatusProvider.read(), CoreStatus::disconnected);
  }

  void afterAFailureTheNextStartWorks_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::newRow("refuses") << QByteArray(R"({"answers":{"initClash":false}})");
    QTest::newRow("hangs") << QByteArray(R"({"silent":["getIsInit"]})");
  }
  void afterAFailureTheNextStartWorks() {
    QFETCH(QByteArray, switches);
    m_core->switchTo(switches);
    beginWith(500ms);
    QCOMPARE(start(), "core_init_failed, disconnected");
    resultOf(m_control->startAndInitialize());
    QCOMPARE(m_toasts.size(), 1);

    m_core->switchTo("{}");
    beginWith(10s);
    QCOMPARE(start(), "connected");
  }

  void aCoreThatEndsWithItsLastAnswerIsNotConnected() {
    connect(&m_core->server, &IpcServer::received, this, [this] {
      if (m_core->calls().contains("initClash")) m_core->server.close();
    });
    QCOMPARE(start(), "core_init_failed, disconnected");
  }

  void whatNobodyWantsAnyMoreIsGivenUp() {
    QCOMPARE(start([] { return false; }), "core_preparation_superseded, connecting");
    QVERIFY(m_core->calls().isEmpty());

    const SharedResult<> begun(m_control->start()), waiting(m_control->start()), stopped(m_control->stop());
    for (const auto &given : {begun, waiting}) QVERIFY(ended(given).startsWith("core_preparation_superseded"));
    QCOMPARE(ended(stopped), "disconnected");
    QVERIFY(!m_core->host.session());

    const SharedResult<> atLaunch(m_control->startAndInitialize()), restarted(m_control->restartCore());
    for (const auto &wanted : {restarted, atLaunch}) QCOMPARE(ended(wanted), "connected");
    QCOMPARE(m_toasts, QStringList());
    QCOMPARE(start(), "connected");
  }

 private:
  void beginWith(std::chrono::milliseconds initLimit) {
    m_control = std::make_unique<CoreActionController>(
        *m_state, m_core->paths, m_core->api,
        CoreActionController::Outside{m_core->file("shipped"), CommandRunner(m_core->file("tools")), initLimit},
        CoreSurroundings{.showToast = [this](const QString &text) { m_toasts.append(text); }});
  }

  QString start(Wanted isCurrent = {}) { return ended(SharedResult<>(m_control->start(std::move(isCurrent)))); }
  QString ended(const SharedResult<> &task) const {
    const auto status = [this] { return nameOf(m_state->coreStatusProvider.read()); };
    try {
      resultOf(task.join());
      return status();
    } catch (const CoreStartException &failure) {
      return failure.code() + ", " + status();
    }
  }

  std::unique_ptr<SandboxCore> m_core;
  std::unique_ptr<AppState> m_state;
  std::unique_ptr<CoreActionController> m_control;
  QStringList m_toasts;
};
QTEST_GUILESS_MAIN(CoreControlTest)
#include "core_control_test.moc"

#include "deployment.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

// Works on the file that the sandbox ships.
class DeploymentTest : public QObject {
  Q_OBJECT

  QTemporaryDir m_folder;

  Deployment readWith(const QByteArray &old, const QByteArray &changed) {
    QFile shipped(QFINDTESTDATA("../sandbox/deployment.json"));
    QFile copy(m_folder.filePath("deployment.json"));
    if (!shipped.open(QIODevice::ReadOnly) || !copy.open(QIODevice::WriteOnly)) qFatal("no deployment.json");
    copy.write(shipped.readAll().replace(old, changed));
    copy.close();
    return readDeployment(copy.fileName());
  }

 private slots:
  void pathsCountFromTheFilesFolder() {
    const Deployment deployment = readWith("", "");
    QCOMPARE(deployment.system.caFile, m_folder.filePath("authority.pem"));
    QCOMPARE(deployment.store.payTypes.value(SolvaPaymentMethod::weChat), 5);
    QCOMPARE(deployment.tools.streaming.value(StreamingPlatform::disneyPlus).domain,
             "web.tarsil.test:{web}/disneyplus");
  }

  void someThingsMayBeMissing() {
    const Deployment deployment = readWith("\"caFile\"", "\"unused\"");
    QCOMPARE(deployment.system.caFile, "");
    QVERIFY(deployment.support);
    QVERIFY(!readWith("\"support\"", "\"unused\"").support);
  }

  void whatIsMissingIsNamed_data() {
    QTest::addColumn<QByteArray>("key");
    QTest::addColumn<QString>("place");
    QTest::newRow("section") << QByteArray("\"backend\"") << "backend";
    QTest::newRow("nested") << QByteArray("\"speedTest\"") << "tools.cloudflare.speedTest";
    QTest::newRow("streaming service") << QByteArray("\"gemini\"") << "tools.streaming.gemini";
  }
  void whatIsMissingIsNamed() {
    QFETCH(QByteArray, key);
    QFETCH(QString, place);
    try {
      readWith(key, "\"tikTok\"");
      QFAIL("it was read");
    } catch (const FormatError &error) {
      QVERIFY2(QString::fromUtf8(error.what()).startsWith(place), error.what());
    }
  }
};
QTEST_GUILESS_MAIN(DeploymentTest)
#include "deployment_test.moc"

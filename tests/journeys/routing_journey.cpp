#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

#include "driven_program.h"

// Who has set that the program connects by itself signs in, and is online.
class RoutingJourney : public QObject {
  Q_OBJECT

  class Site : public QTcpServer {
   public:
    Site() {
      listen(QHostAddress::LocalHost);
      connect(this, &QTcpServer::newConnection, this, [this] {
        QTcpSocket *visitor = nextPendingConnection();
        connect(visitor, &QTcpSocket::readyRead, visitor, [visitor] {
          visitor->readAll();
          visitor->write("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\nhello");
          visitor->disconnectFromHost();
        });
      });
    }
  };

  // A computer on which the program never ran, but for two settings.
  struct Computer : DrivenProgram {
    Computer() : DrivenProgram(nobody) {
      QTcpServer freePort;
      freePort.listen(QHostAddress::LocalHost);
      port = freePort.serverPort();
      storeConfig({{"appSettingProps", {{"autoRun", true}}}, {"patchClashConfig", {{"mixed-port", port}}}});
    }
    void changeNodes(const Json &latencies) {
      changeCore({{"nodes", latencies}, {"hosts", {{"site.test", "127.0.0.1:" + std::to_string(site.serverPort())}}}});
    }
    void signInForGood(const QString &email) {
      click("login-automatically");
      signIn(email);
    }
    void signOut() {
      click("tarsil-sidebar-logout");
      click("account-logout-confirm-button");
      for (const char *field : {"login-email-field", "login-password-field"}) {
        click(field);
        key(Qt::Key_A, Qt::ControlModifier);
        key(Qt::Key_Backspace);
      }
    }
    void waitForPage() { QTRY_VERIFY_WITH_TIMEOUT(load().endsWith("hello"), 30000); }
    // What a browser gets through the program.
    QByteArray load() const {
      QTcpSocket browser;
      browser.connectToHost(QHostAddress::LocalHost, port);
      browser.write("GET http://site.test/ HTTP/1.1\r\nHost: site.test\r\n\r\n");
      const auto isOver = [&] { return browser.state() == QTcpSocket::UnconnectedState; };
      return QTest::qWaitFor(isOver, 5000) ? browser.readAll() : "silence";
    }
    // The node by which the last page came.
    QString node() const {
      QString node;
      for (const QByteArray &line : outside("core-connections.jsonl").split('\n'))
        if (line.contains("site.test")) node = jsonToText(parseJson(line)["chains"][0]);
      return node;
    }
    qsizetype count(const char *event) const { return file("diagnostics/events.jsonl").count(event); }

    Site site;
    int port;
  };

 private slots:
  void signedInMeansConnected() {
    Computer it;
    it.changeNodes({{"香港 01", -1}, {"香港 02", 30}});
    it.start();
    it.signInForGood("secure@tarsil.test");
    it.waitForPage();
    QCOMPARE(it.node(), "香港 02");
    it.resize(1280, 820);
    it.takePicture("routing-connected");

    it.chooseInTray("东京 01");
    QTRY_COMPARE(it.count("proxy.selection.succeeded"), 1);
    it.kill();
    it.start();
    it.waitForPage();
    QCOMPARE(it.node(), "东京 01");
  }

  void eachAccountFindsItsNodeAgain() {
    Computer it;
    it.changeNodes({{"香港 01", -1}, {"香港 02", 30}});
    it.start();
    it.resize(1280, 820);
    it.signIn("secure@tarsil.test");
    it.waitForPage();
    it.chooseInTray("东京 01");
    QTRY_COMPARE(it.count("proxy.selection.succeeded"), 1);
    it.signOut();

    it.signIn("classic@tarsil.test");
    it.waitForPage();
    QCOMPARE(it.node(), "香港 02");
    it.signOut();

    it.signIn("secure@tarsil.test");
    it.waitForPage();
    QCOMPARE(it.node(), "东京 01");
  }

  void withoutAGoodNodeTheUserIsTold() {
    Computer it;
    it.changeNodes({{"香港 01", -1}, {"香港 02", -1}});
    it.start();
    it.signIn("classic@tarsil.test");
    QTRY_VERIFY_WITH_TIMEOUT(it.isShown("toast-message"), 30000);
    QCOMPARE(it.text("toast-message"), "No Hong Kong nodes are available. No switch was made.");
    it.resize(1280, 820);
    it.takePicture("routing-no-node");
    QCOMPARE(it.text("connection-status"), "Disconnected");

    it.click("tarsil-power-button");
    QTRY_COMPARE_WITH_TIMEOUT(it.text("connection-status"), "Connected", 20000);
  }
};
QTEST_GUILESS_MAIN(RoutingJourney)
#include "routing_journey.moc"

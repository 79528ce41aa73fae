#include <QTest>

#include "driven_program.h"
#include "site.h"

// Who has set that the program connects by itself signs in, and is online.
class RoutingJourney : public QObject {
  Q_OBJECT

  // A computer on which the program never ran, but for two settings.
  struct Computer : DrivenProgram {
    Computer() : DrivenProgram(nobody) {
      storeConfig({{"appSettingProps", {{"autoRun", true}}}, {"patchClashConfig", {{"mixed-port", port()}}}});
    }
    void changeNodes(const Json &latencies) {
      changeCore({{"nodes", latencies}, {"hosts", {{"site.test", site.address()}}}});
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
    void waitForPage() { QTRY_VERIFY_WITH_TIMEOUT(load("site.test", port()) == site.page, 30000); }

    Site site;
  };

 private slots:
  void signedInMeansConnected() {
    Computer it;
    it.changeNodes({{"香港 01", -1}, {"香港 02", 30}});
    it.start();
    it.signInForGood("secure@tarsil.test");
    it.waitForPage();
    QCOMPARE(it.nodeTo("site.test"), "香港 02");
    it.resize(1280, 820);
    it.takePicture("routing-connected");

    it.chooseInTray("东京 01");
    QTRY_COMPARE(it.count("proxy.selection.succeeded"), 1);
    it.kill();
    it.start();
    it.waitForPage();
    QCOMPARE(it.nodeTo("site.test"), "东京 01");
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
    QCOMPARE(it.nodeTo("site.test"), "香港 02");
    it.signOut();

    it.signIn("secure@tarsil.test");
    it.waitForPage();
    QCOMPARE(it.nodeTo("site.test"), "东京 01");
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

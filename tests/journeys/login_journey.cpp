#include <QTest>

#include "driven_program.h"

// The first page that people see, and the way past it.
class LoginJourney : public QObject {
  Q_OBJECT
 private slots:
  void inAndOutByKeyboardAlone() {
    DrivenProgram program(DrivenProgram::nobody);
    program.start();
    program.resize(1280, 820);
    program.item("login-email-field");
    program.takePicture("login-first-visit");

    QCOMPARE(program.focus(), "login-email-field");
    program.type("secure@tarsil.test");
    program.key(Qt::Key_Return);
    program.type("wrong");
    program.key(Qt::Key_Return);
    QTRY_VERIFY(program.isShown("toast-message"));
    program.takePicture("login-refused");
    QCOMPARE(program.text("toast-message"), "Wrong email or password");
    QCOMPARE(program.focus(), "login-password-field");

    program.type("tarsil-sandbox");  // in the place of the wrong one
    for (const char *next : {"", "login-remember-me", "login-automatically"}) {
      program.key(Qt::Key_Tab);
      QCOMPARE(program.focus(), next);
    }
    program.key(Qt::Key_Space);
    program.key(Qt::Key_Tab);
    program.key(Qt::Key_Return);
    QCOMPARE(program.text("tarsil-global-account-email"), "secure@tarsil.test");
    program.takePicture("account-header");

    // Kept a moment later.
    QTRY_VERIFY(program.count("auth.credentials.save.verified"));
    program.kill();
    program.start();
    program.click("tarsil-sidebar-logout");
    program.takePicture("logout");
    while (program.focus() != "account-logout-confirm-button") program.key(Qt::Key_Tab);
    program.key(Qt::Key_Return);
    QCOMPARE(program.text("login-email-field"), "secure@tarsil.test");
    program.takePicture("login-returning");
    program.click("login-automatically");
    program.key(Qt::Key_Return);
    QCOMPARE(program.text("tarsil-global-account-email"), "secure@tarsil.test");
  }

  void eachRefusalTellsWhatToDo() {
    const auto gateway = [](const Json &action) { return Json{{"answers", {{"op:login_device", action}}}}; };
    struct Case {
      const char *picture;
      Json outside;
      const char *text;
    };
    const Case cases[] = {
        {"login-blocked", gateway({{"error", "ip_blocked"}}),
         "Your IP address is blocked from logging in. Please contact support"},
        {"login-too-many-tries", gateway({{"error", "rate_limited"}}),
         "Too many login attempts. Please try again later"},
        {"login-spoiled-answer", gateway({{"tamper", "signature"}}),
         "The answer to the secure login could not be verified. Try again or export the logs"},
    };
    DrivenProgram program(DrivenProgram::nobody);
    program.start();
    program.resize(1280, 820);
    program.signIn("secure@tarsil.test", "wrong");
    for (const auto &[picture, outside, text] : cases) {
      program.changeBackend(outside);
      program.click("login-submit-button");
      QTRY_COMPARE(program.text("toast-message"), text);
      program.takePicture(picture);
    }
  }

  void whoCantReachTheServersLearnsWhy() {
    struct Case {
      const char *picture;
      Json outside;
      const char *title;
    };
    const Case cases[] = {
        {"login-foreign-certificate",
         {{"config", {{"hosts", {"https://127.0.0.1:{untrusted}"}}}}},
         "A secure connection could not be verified. Check the system clock and certificate/network settings; do not "
         "bypass certificate checks."},
        {"login-no-network",
         {{"refuse", {"a", "b", "configA", "configB"}}},
         "The API connection was refused. The destination service or network policy may be rejecting it."},
    };
    for (const auto &[picture, outside, title] : cases) {
      DrivenProgram program(DrivenProgram::nobody);
      program.changeBackend(outside);
      program.start();
      program.resize(1280, 720);
      const Json button = program.item("login-submit-button");
      program.signIn("secure@tarsil.test");
      const Json card = program.item("login-network-failure");
      // A second click at the same place is another try.
      QTRY_COMPARE(program.item("login-submit-button")["y"], button["y"]);
      program.resize(380, 800);
      program.takePicture(picture);
      QCOMPARE(jsonToText(card["title"]), title);
    }
  }

  void whoseSessionWasEndedElsewhereLogsInAgain() {
    DrivenProgram program(DrivenProgram::nobody);
    program.start();
    program.resize(1280, 820);
    program.signInForGood("secure@tarsil.test");
    program.item("tarsil-global-account-email");
    program.changeBackend({{"answers", {{"/api/v1/user/plan/fetch", {{"status", 401}}}}}});
    program.click("side-bar-profiles");
    QTRY_COMPARE(program.text("toast-message"), "Your login session has expired. Please log in again");
    program.takePictures("login-expired");
    program.click("toast-action");
    QCOMPARE(program.text("account-logout-confirm-button"), "Log in");
    program.click("account-logout-confirm-button");
    QCOMPARE(program.text("login-email-field"), "secure@tarsil.test");
  }

  void whoHasNoValidPlanIsTold() {
    for (const auto &[account, text] :
         {std::pair("expired@tarsil.test", "Your plan has expired. Renew it to connect"),
          std::pair("noplan@tarsil.test", "No plan purchased. Purchase a plan to connect")}) {
      DrivenProgram program(DrivenProgram::nobody);
      program.start();
      program.signIn(account);
      QTRY_COMPARE(program.text("toast-message"), text);
      program.takePicture(account);
    }
  }
};
QTEST_GUILESS_MAIN(LoginJourney)
#include "login_journey.moc"

/*
 * Tests how TunAuthorization decides whether a connection with TUN switched on may go ahead. The
 * tests build a Program, which joins a real AppState to a faked authorize call and session, and
 * settle its shared answer before or after authorizeTun has started. The boolean result says
 * whether to go on, while the lasting outcome is read from authorizedTunEnableProvider.
 */
#include "tun_authorization.h"
#include "app_state.h"
#include "message_catalog.h"

#include <QTest>

#include "../foundation/result_of.h"

using State = TunAuthorizationState;

class TunAuthorizationTest : public QObject {
  Q_OBJECT

  // A core, and a user who answers when the test wants it.
  struct Program {
    Program() {
      state.patchClashConfigProvider.update([](PatchClashConfig &core) { core.tun.enable = true; });
    }
    QCoro::Task<AuthorizeCode> authorize(const QObject *asker) {
      ++questions;
      question = asker;
      // Calls join the same answer: one settled beforehand is there at once, and one left open
      // keeps the request waiting until the test settles it.
      return answer.join();
    }
    bool mayGoOn(Wanted isCurrent = [] { return true; }) { return resultOf(tun.authorizeTun(true, isCurrent)); }
    State authorization() const { return state.authorizedTunEnableProvider.read(); }

    AppState state;
    SharedResult<AuthorizeCode> answer;
    int questions = 0;
    // A QPointer turns null once its object is destroyed, which shows a test that the question was
    // withdrawn.
    QPointer<const QObject> question;
    QString session = "first";
    QString told;
    // Declared last, since it is built from state and its callbacks reach the members above
    // through this.
    TunAuthorization tun{
        state,
        {.authorize = [this](const QObject *asker) { return authorize(asker); }, .session = [this] { return session; }},
        [this](const QString &text) { told = text; }};
  };

 private slots:
  void theCoreIsRestartedOnceItHasItsRights() {
    Program program;
    program.answer.succeed(AuthorizeCode::success);
    // False holds the caller back, because the running core was started before the rights were
    // given. The next call finds them recorded and asks nothing.
    QVERIFY(!program.mayGoOn());
    QCOMPARE(program.authorization(), State::authorized);
    QVERIFY(program.mayGoOn());
    QCOMPARE(program.questions, 1);
  }

  void aRefusalIsShownAndNotAskedForAgain() {
    Program program;
    program.answer.succeed(AuthorizeCode::error);
    QVERIFY(program.mayGoOn());
    QCOMPARE(program.told, "tunActivationFailed");
    QCOMPARE(program.authorization(), State::unauthorized);
    QVERIFY(!program.state.tunActiveProvider.read());
    QVERIFY(program.mayGoOn());
    QCOMPARE(program.questions, 1);
  }

  // He has given his password and reads why that didn't help. The connection goes on without TUN.
  void whatTheSystemDeniesIsTold() {
    MessageCatalog texts("zh_CN");
    QCoreApplication::installTranslator(&texts);
    Program program;
    program.answer.fail(ChangeDenied("Read-only file system"));
    QVERIFY(program.mayGoOn());
    QCOMPARE(program.told, "虚拟网卡开启失败：Read-only file system");
    QVERIFY(!program.state.tunActiveProvider.read());

    Program silent;
    silent.answer.fail(ChangeDenied(""));
    QVERIFY(silent.mayGoOn());
    QCOMPARE(silent.told, qtTrId("tunActivationFailed"));
  }

  // Nobody was asked, so the user may try again.
  void aFailureIsNoRefusal() {
    Program program;
    program.answer.fail(std::runtime_error("no such tool"));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, program.mayGoOn());
    // The settled answer would only throw again, so a fresh one takes its place.
    program.answer = {};
    program.answer.succeed(AuthorizeCode::none);
    QVERIFY(program.mayGoOn());
    QCOMPARE(program.authorization(), State::authorized);
  }

  // Newer work came while the user was still typing his password.
  void aLateGrantStillCounts() {
    Program program;
    // The request is already outdated when the grant arrives, so it returns true and leaves the
    // state at none. The grant still belongs to session "first", which decides the next call.
    const SharedResult<bool> first(program.tun.authorizeTun(true, [] { return false; }));
    program.answer.succeed(AuthorizeCode::success);
    QVERIFY(resultOf(first.join()));
    QCOMPARE(program.authorization(), State::none);

    program.answer = {};
    program.answer.succeed(AuthorizeCode::none);
    QVERIFY(!program.mayGoOn());  // the core that runs was started without the rights
    // Back at none, the question is put again. The same answer now gives true, because the session
    // is no longer the one of the grant.
    program.state.authorizedTunEnableProvider.set(State::none);
    program.session = "second";
    QVERIFY(program.mayGoOn());
    QCOMPARE(program.authorization(), State::authorized);
  }

  void whoDisconnectsIsAskedNoLonger() {
    Program program;
    program.state.connectionPendingProvider.set(true);
    const SharedResult<bool> connecting(program.tun.authorizeTun(true, [] { return true; }));
    QVERIFY(program.question);
    program.state.connectionPendingProvider.set(false);
    // The asker may be destroyed only in a later turn of the event loop, hence the retrying check.
    QTRY_VERIFY(!program.question);
    program.answer.succeed(AuthorizeCode::error);
    QVERIFY(resultOf(connecting.join()));
    QCOMPARE(program.authorization(), State::none);  // he has refused nothing
  }
};
QTEST_GUILESS_MAIN(TunAuthorizationTest)
#include "tun_authorization_test.moc"

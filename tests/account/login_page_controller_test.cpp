#include "login_page_controller.h"

#include <QTest>

#include "failures.h"
#include "message_catalog.h"
#include "shared_result.h"
#include "toast_host.h"

// A sign-in that ends when the test says so.
class LoginPageControllerTest : public QObject {
  Q_OBJECT

  Provider<LoginForm> m_form;
  ToastHost m_toasts;
  QStringList m_calls;
  SharedResult<> m_end;
  std::unique_ptr<LoginPageController> m_page;

  QCoro::Task<> call(QString what, LoginChoices choices) {
    m_calls.append(what + (choices.rememberMe ? " remember" : "") + (choices.autoLogin ? " auto" : ""));
    co_await m_end.join();
  }

  void begin(const LoginForm &form) {
    m_form.set(form);
    m_calls.clear();
    m_end = SharedResult<>();
    m_page = std::make_unique<LoginPageController>(
        m_form,
        LoginActions{.login = [this](QString email, QString password,
                                     LoginChoices choices) { return call(email + "/" + password, choices); },
                     .rememberedLogin = [this](QString email, LoginChoices choices) { return call(email, choices); },
                     .forgetRememberedLogin = [this] { m_calls.append("forget"); },
                     .disableAutomaticLogin = [this] { m_calls.append("manually"); },
                     .enterOfflineMode = [this] { return call("offline", {}); }},
        m_toasts);
    m_page->setShown(true);
  }

  QString toast() const { return m_toasts.current().toMap()["message"].toString(); }

 private slots:
  void initTestCase() {
    static MessageCatalog texts("en");
    QCoreApplication::installTranslator(&texts);
  }

  void faultsAreNamed() {
    struct Case {
      QString email, password, emailFault, passwordFault;
    };
    const Case cases[] = {{" ", "", "enterEmail", "enterPassword"},
                          {"a@b", " ", "invalidEmail", ""},
                          {"a b@c.d", " ", "invalidEmail", ""},
                          {"a\u3000@c.d", " ", "invalidEmail", ""},
                          {"a@b.c\n", " ", "", ""},
                          {"a@b.c,", " ", "invalidEmail", ""},
                          {"a@b@c.d", " ", "invalidEmail", ""}};
    for (const auto &[email, password, emailFault, passwordFault] : cases) {
      begin({});
      m_page->setEmail(email);
      m_page->setPassword(password);
      QCOMPARE(m_page->emailFault(), emailFault);
      QCOMPARE(m_page->passwordFault(), passwordFault);
      m_page->submit();
      QCOMPARE(m_calls.size(), emailFault.isEmpty() && passwordFault.isEmpty() ? 1 : 0);
    }
  }

  void aPasswordThatWasFilledInGoesWithItsEmail() {
    const LoginForm form{.prefill = {"a@b.c", "secret"}};
    begin(form);
    m_page->setEmail(" A@B.c ");
    QCOMPARE(m_page->password(), "secret");
    m_page->setEmail("x@b.c");
    QCOMPARE(m_page->password(), "");

    begin(form);
    m_page->setPassword("mine");
    m_page->setEmail("x@b.c");
    QCOMPARE(m_page->password(), "mine");
  }

  void whatWasTypedOutlivesTheRememberedLogin() {
    const LoginForm form{.prefill = {"a@b.c", "secret"}, .choices = {.rememberMe = true}};
    const auto forget = [&](const QString &email, const QString &password) {
      begin(form);
      m_page->setEmail(email);
      m_page->setPassword(password);
      m_form.set({});
      return m_page->email() + '/' + m_page->password();
    };
    QCOMPARE(forget("a@b.c", "secret"), "/");
    QCOMPARE(forget("a@b.c", "mine"), "a@b.c/mine");
    QCOMPARE(forget("A@b.c", "secret"), "A@b.c/");
    QCOMPARE(forget("x@b.c", "mine"), "x@b.c/mine");
  }

  void whoIsRememberedNeedsNoPassword() {
    begin({.prefill = {"a@b.c", ""}, .choices = {.autoLogin = true}, .sessionEmail = "a@b.c"});
    m_page->setEmail(" A@b.c");
    QVERIFY(m_page->isRememberedSessionInEffect());
    m_page->submit();
    m_page->submit();
    QCOMPARE(m_calls, {"A@b.c remember auto"});

    m_end.fail(XboardAuthException(XboardAuthFailure::authenticationRejected, "no"));
    QTRY_VERIFY(!m_page->loggingIn());
    QCOMPARE(toast(), "Your login session has expired. Please log in again");
    QVERIFY(!m_page->isRememberedSessionInEffect() && !m_page->autoLogin() && !m_page->refused());

    m_page->setPassword(" x ");
    m_page->submit();
    QCOMPARE(m_calls.last(), "A@b.c/ x  remember");
  }

  void onlyWhatIsClearedIsToldAtOnce() {
    begin({});
    m_page->setAutoLogin(true);
    QVERIFY(m_page->rememberMe());
    QCOMPARE(m_calls, QStringList());
    m_page->setAutoLogin(false);
    m_page->setAutoLogin(true);
    m_page->setRememberMe(false);
    QVERIFY(!m_page->autoLogin());
    QCOMPARE(m_calls, QStringList({"manually", "forget"}));
  }

  void eachFailureIsToldInItsPlace() {
    using enum XboardAuthFailure;
    const FailedRequest refused{.networkFailure = NetworkFailure{.kind = ApiNetworkFailure::dns}};
    const auto account = [](XboardAuthFailure kind, FailedRequest request = {}) {
      return std::make_exception_ptr(XboardAuthException(kind, "why", request));
    };
    struct Case {
      std::exception_ptr failure;
      QString toast;
      bool isRefused, hasCard;
    };
    const Case cases[] = {
        {account(authenticationRejected), "why", true, false},
        {account(authenticationRejected, {.httpStatus = 400}), "why", false, false},  // perhaps a blocked address
        {account(authenticationRejected, {.httpStatus = 403}), "why", false, false},
        {account(authenticationRejected, refused), "why", true, false},
        {account(rateLimited), "why", false, false},
        {account(unavailable, refused), "", false, true},
        {account(noAvailableHost), "", false, true},
        {std::make_exception_ptr(std::runtime_error("x")), "Login failed. Please try again later", false, false},
    };
    for (const auto &[failure, text, isRefused, hasCard] : cases) {
      begin({.prefill = {"a@b.c", "x"}});
      m_page->submit();
      m_end.settle({.failure = failure});
      QTRY_VERIFY(!m_page->loggingIn());
      QCOMPARE(toast(), text);
      QCOMPARE(m_page->refused(), isRefused);
      QCOMPARE(!m_page->networkFailure().isEmpty(), hasCard);
      m_end = SharedResult<>();
      m_page->submit();
      QVERIFY(toast().isEmpty() && !m_page->refused() && m_page->networkFailure().isEmpty());
    }
  }

  void oneWayInAtATime() {
    begin({.prefill = {"a@b.c", "x"}});
    m_page->continueWithLocalCache();
    QCOMPARE(m_calls, QStringList());  // there is none

    begin({.prefill = {"a@b.c", "x"}, .offlineAvailable = true});
    m_page->continueWithLocalCache();
    m_page->submit();
    QCOMPARE(m_calls, {"offline"});
    m_end.succeed();
    QTRY_VERIFY(!m_page->enteringOffline());

    m_end = SharedResult<>();
    m_page->submit();
    m_page->continueWithLocalCache();
    QCOMPARE(m_calls, QStringList({"offline", "a@b.c/x"}));
  }

  void nothingStaysOfAPageThatIsLeft() {
    begin({.prefill = {"a@b.c", ""}});
    m_page->setPassword("secret");
    m_page->submit();
    m_page->setShown(false);
    QCOMPARE(m_page->password(), "");
    m_page->setShown(true);
    QCOMPARE(m_page->email(), "a@b.c");
    m_end.fail(std::runtime_error("x"));
    QTest::qWait(0);
    QCOMPARE(toast(), "");
  }

  void aNewAccountOrPasswordEndsTheFormerFailure() {
    for (const auto kind : {XboardAuthFailure::authenticationRejected, XboardAuthFailure::noAvailableHost}) {
      begin({.prefill = {"a@b.c", "x"}});
      m_page->submit();
      m_end.fail(XboardAuthException(kind, "why"));
      QTRY_VERIFY(m_page->refused() || !m_page->networkFailure().isEmpty());
      m_page->fill({"a@b.c", ""});
      QVERIFY(!m_page->refused() && m_page->networkFailure().isEmpty());
    }
  }
};
QTEST_GUILESS_MAIN(LoginPageControllerTest)
#include "login_page_controller_test.moc"

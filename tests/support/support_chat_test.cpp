#include <QTest>
#include <QUrlQuery>

#include "../backend/backend_client.h"
#include "support_chat_cache.h"
#include "support_scripts.h"

using namespace std::chrono_literals;

class SupportChatTest : public QObject {
  Q_OBJECT

  // A chat whose view does what it is asked for.
  struct Chat : TestProgram {
    explicit Chat(std::optional<Deployment::Support> place = Deployment::Support{"chat.test", "1"},
                  std::chrono::milliseconds retryPause = 5s)
        : cache(services, place, {[this] { return refresh(); }, [this](QString address) { return contact(address); }},
                50ms, retryPause) {}

    QCoro::Task<bool> refresh() {
      ++refreshes;
      co_return true;
    }
    QCoro::Task<bool> contact(QString address) {
      contacts.append(address);
      co_return true;
    }
    void signIn(const QString &email) {
      app.publishSession({.token = email, .authData = email, .subscription = {.email = email}});
    }
    SupportChatController &page() { return *cache.page(); }
    QString token() { return QUrlQuery(page().sessionAddress()).queryItemValue("token_id", QUrl::FullyDecoded); }
    // As the view does it.
    void load() {
      connect(&page(), &SupportChatController::scriptWanted, &page(), [this](int number, const QString &script) {
        scripts.append(script);
        page().onScriptEnded(number, answer);
      });
      page().onPageStarted(page().sessionAddress());
      page().onPageFinished();
      page().onConsoleMessage("TarsilSupportReady:ready");
    }

    int refreshes = 0;
    QStringList contacts, scripts;
    QString answer = scriptSuccess;
    SupportChatCache cache;
  };

 private slots:
  void theConversationBelongsToItsUser() {
    Chat chat;
    chat.signIn("a@b.test");
    chat.cache.openSupportChatSheet();
    chat.cache.openSupportChatSheet();
    QCOMPARE(chat.refreshes, 1);
    const QString token = chat.token();
    QCOMPARE(token.size(), 44);
    QPointer page = &chat.page();
    chat.cache.onSheetClosed();
    chat.cache.openSupportChatSheet();
    QCOMPARE(&chat.page(), page);

    chat.cache.onSheetClosed();
    QTRY_VERIFY(!page);  // nobody has come back for a while
    chat.cache.openSupportChatSheet();
    QCOMPARE(chat.token(), token);

    chat.signIn("c@d.test");
    QVERIFY(!chat.cache.isOpen() && !chat.cache.page());
    chat.cache.openSupportChatSheet();
    QVERIFY(chat.token() != token);
  }

  void supportGetsTheLatestFigures() {
    Chat chat;
    chat.signIn("a@b.test");
    chat.cache.openSupportChatSheet();
    chat.load();
    QTRY_VERIFY(chat.page().loaded());
    const auto session = chat.state.sessionProvider.read();
    chat.app.publishSubscription(session, {.planId = 4711, .email = "a@b.test"});
    QTRY_VERIFY(chat.scripts.last().contains("4711"));
    QVERIFY(chat.cache.isOpen());
  }

  void aPageThatFailsCanBeLoadedAgain() {
    Chat chat;
    chat.cache.openSupportChatSheet();
    chat.answer = "TypeError";
    chat.load();
    QTRY_VERIFY(chat.page().failed());
    chat.answer = scriptSuccess;
    int loads = 0;
    connect(&chat.page(), &SupportChatController::loadWanted, &chat.cache, [&] {
      ++loads;
      chat.load();
    });
    chat.page().retry();
    QTRY_VERIFY(chat.page().loaded());
    QCOMPARE(loads, 1);
    chat.page().markFailed();  // it has crashed
    QVERIFY(chat.page().failed() && !chat.page().loaded());
  }

  void aPageThatFailedIsTriedAgainUntilItWorks() {
    Chat chat(Deployment::Support{"chat.test", "1"}, 10ms);
    chat.cache.openSupportChatSheet();
    int tries = 0;
    connect(&chat.page(), &SupportChatController::loadWanted, &chat.cache, [&] {
      if (++tries == 3) chat.answer = scriptSuccess;
      QVERIFY(chat.page().failed());  // what the user reads doesn't flicker
      chat.load();
    });
    chat.foreground.setWindowActive(false);
    chat.answer = "TypeError";
    chat.load();
    QTest::qWait(30);
    QCOMPARE(tries, 0);
    chat.foreground.setWindowActive(true);
    QTRY_VERIFY(chat.page().loaded());
    QVERIFY(!chat.page().failed());
    QCOMPARE(tries, 3);
  }

  void aSlowPageIsWaitedFor() {
    SupportChatController page(QUrl("https://chat.test/chat/embed/?website_id=1"), "a", {}, 10ms);
    QTRY_VERIFY(page.slow());
    QVERIFY(!page.failed());
    page.retry();
    QVERIFY(!page.slow());
  }

  void linksLeadOutside_data() {
    QTest::addColumn<QString>("address");
    QTest::addColumn<bool>("isMainFrame");
    QTest::addColumn<bool>("stays");
    QTest::addColumn<QStringList>("opened");
    const QStringList nothing;
    QTest::newRow("the chat") << "https://chat.test/chat/embed/?x=1" << true << true << nothing;
    QTest::newRow("in a frame") << "https://other.test/" << false << true << nothing;
    QTest::newRow("made by the page") << "blob:https://chat.test/1" << true << true << nothing;
    QTest::newRow("another site") << "https://other.test/a%20b" << true << false
                                  << QStringList("https://other.test/a%20b");
    QTest::newRow("another service of the host")
        << "https://chat.test:8443/chat/embed/" << true << false << QStringList("https://chat.test:8443/chat/embed/");
    QTest::newRow("mail") << "mailto:help@chat.test" << true << false << QStringList("mailto:help@chat.test");
    QTest::newRow("in the clear") << "http://other.test/" << true << false << nothing;
    QTest::newRow("a file") << "file:///etc/passwd" << true << false << nothing;
  }
  void linksLeadOutside() {
    QFETCH(const QString, address);
    QFETCH(const bool, isMainFrame);
    Chat chat;
    chat.cache.openSupportChatSheet();
    QTEST(chat.page().decideNavigation(QUrl(address), isMainFrame), "stays");
    QTEST(chat.openedPages + chat.contacts, "opened");
  }

  void theBrowserGetsNoToken() {
    Chat chat;
    chat.cache.openSupportChatSheet();
    chat.cache.openSupportChatInBrowser();
    QCOMPARE(chat.openedPages, QStringList("https://chat.test/chat/embed/?website_id=1&session_merge=false"));
  }

  void withoutAPlaceThereIsNoChat() {
    Chat chat(std::nullopt);
    chat.cache.openSupportChatSheet();
    QVERIFY(chat.cache.isOpen() && !chat.cache.isAvailable() && !chat.cache.page());
  }
};
QTEST_GUILESS_MAIN(SupportChatTest)
#include "support_chat_test.moc"

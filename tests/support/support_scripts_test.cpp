#include "support_scripts.h"

#include <QJSEngine>
#include <QTest>

#include "support_profile.h"

// The scripts in a page that notes what they do.
class SupportScriptsTest : public QObject {
  Q_OBJECT

  struct Page {
    explicit Page(const QString &address = "https://chat.test/chat/embed/?website_id=1&token_id=a%3D") {
      const QUrl url(address);
      const QString origin = url.scheme() + "://" + url.authority();
      eval(QString(R"(
        var window = this, told = [], pushed = [], handlers = {}, data = {}, waiting = [], id = "s1";
        var location = { origin: "%1", pathname: "%2", search: "?%3" };
        var URLSearchParams = function (text) {
          this.get = name => decodeURIComponent((text.split(name + "=")[1] ?? "").split("&")[0]);
        };
        var setInterval = action => waiting.push(action), clearInterval = () => waiting = [];
        var setTimeout = action => waiting.push(action);
        var TarsilSupportReady = { postMessage: text => told.push(text) };
        function goOn() { const now = waiting; waiting = []; now.forEach(action => { waiting.push(action); action(); }); }
        function goOnOnce() { const now = waiting; waiting = []; now.forEach(action => action()); }
        function write(content) { handlers["message:sent"]({ from: "user", type: "text", content }); }
        function begin() {
          window.$crisp = {
            get: (name, key) => name === "session:identifier" ? id : data[key],
            push: ([verb, name, value]) => {
              pushed.push(name);
              if (verb === "on") handlers[name] = value;
              if (name === "session:data") value[0].forEach(([key, item]) => data[key] = item);
              if (name === "message:send") write(value[1]);
            }
          };
        })")
               .arg(origin, url.path(), url.query()));
    }
    QString eval(const QString &script) {
      const QJSValue value = engine.evaluate(script);
      if (value.isError()) qWarning() << value.toString();
      return value.toString();
    }
    QString bootstrap() { return eval(buildSupportBootstrapScript(embedded, "a=")); }
    QString tell(const SupportProfile &profile) { return eval(buildSupportProfileScript(embedded, "a=", profile)); }
    void bind() {
      bootstrap();
      eval("begin(); goOn()");
    }

    const QUrl embedded{"https://chat.test/chat/embed/?website_id=1"};
    QJSEngine engine;
  };

  const SupportProfile m_user{.ownerKey = "email:a",
                              .email = "a@b.test",
                              .summary = "Who I am: \"%1 %4\"",
                              .data = {{"logged_in", true}, {"plan", "</script>"}}};

 private slots:
  void waitsForTheChatAndBindsOnce() {
    Page page;
    QCOMPARE(page.bootstrap(), scriptSuccess);
    QCOMPARE(page.eval("told.length"), "0");
    page.eval("begin(); goOn()");
    page.bootstrap();
    page.eval("handlers['session:loaded']()");
    QCOMPARE(page.eval("told.join()"), "ready");
  }

  void tellsNothingToOtherPages_data() {
    QTest::addColumn<QString>("address");
    QTest::newRow("host") << "https://evil.test/chat/embed/?token_id=a%3D";
    QTest::newRow("path") << "https://chat.test/help/?token_id=a%3D";
    QTest::newRow("token") << "https://chat.test/chat/embed/?token_id=b";
  }
  void tellsNothingToOtherPages() {
    QFETCH(const QString, address);
    Page page(address);
    page.bind();
    page.eval("tarsilSupportBound = true");
    QCOMPARE(page.tell(m_user), scriptSuccess);
    QCOMPARE(page.eval("String([told.length, pushed.length, typeof tarsilSupportProfile])"), "0,0,undefined");
  }

  void theSummaryFollowsTheFirstMessageOnce() {
    Page page;
    page.bind();
    QCOMPARE(page.tell(m_user), scriptSuccess);
    QCOMPARE(page.eval("data.plan"), "</script>");
    page.eval("write(' ')");
    page.eval("write('Hello'); write('Anybody there?'); goOnOnce()");
    page.eval("write('Hello again'); goOnOnce()");
    QCOMPARE(page.eval("pushed.filter(name => name === 'message:send').length"), "1");
    QCOMPARE(page.eval("told.join()"), "ready,summary_sent");
    QCOMPARE(page.eval("String(data.support_summary_sent)"), "true");
  }

  void noSummaryOfSomebodyElse_data() {
    QTest::addColumn<QString>("change");  // between the message and the summary
    QTest::newRow("another conversation") << "id = 's2'";
    QTest::newRow("another user") << "tarsilSupportProfile.email = 'c@d.test'";
    QTest::newRow("signed out") << "tarsilSupportProfile.data.logged_in = false";
    QTest::newRow("sent before") << "data.support_summary_sent = 'true'";
  }
  void noSummaryOfSomebodyElse() {
    QFETCH(const QString, change);
    Page page;
    page.bind();
    page.tell(m_user);
    page.eval("write('Hello')");
    page.eval(change);
    page.eval("goOnOnce()");
    QCOMPARE(page.eval("String(pushed.includes('message:send'))"), "false");
  }

  void aFailureIsTold() {
    Page page;
    page.bind();
    page.eval("$crisp.push = () => { throw new Error('gone') }");
    QVERIFY(page.tell(m_user).contains("gone"));
  }
};
QTEST_GUILESS_MAIN(SupportScriptsTest)
#include "support_scripts_test.moc"

#include "redaction.h"

#include <QTest>

#include "working_time.h"

using Fields = std::initializer_list<std::pair<const char *, Json>>;

class RedactionTest : public QObject {
  Q_OBJECT
 private slots:
  void init() { qputenv("HOME", "/home/ann"); }

  void scrubsTexts_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("clean");
    const auto row = [](const char *name, const QString &text, const QString &clean) {
      QTest::newRow(name) << text << clean;
    };
    row("plain", "Start took 12 ms (attempt 2): done", "Start took 12 ms (attempt 2): done");
    row("home", "no file /home/ann/x", "no file <home>/x");
    row("home in JSON", R"({"f":"\/home\/ann\/x","g":"\\/home\\/ann"})", R"({"f":"<home>\/x","g":"<home>"})");
    row("home in a link", "x?f=%2Fhome%2fann%2Fx&g=%252Fhome%252Fann", "x?f=<home>%2Fx&g=<home>");
    row("URL", "GET https://ann:pw@a.b/s/0a1b?token=c failed", "GET <redacted-url> failed");
    row("URL after Chinese", "订阅https://a.b/s/0a1b 失败", "订阅<redacted-url> 失败");
    row("URL with the home in its path", "https://a.b/home/ann/0a1b", "<redacted-url>");
    row("URL of an IPv6 host", "(http://[::1]:80/s/0a1b)", "(<redacted-url>)");
    row("URL in JSON", R"({"u":"https:\/\/a.b\/s\/0a1b"})", R"({"u":"<redacted-url>"})");
    row("URL in a link", "x?url=https%3A%2F%2Fa.b%2Fs%2F0a1b", "x?url=<redacted-url>");
    row("URL in a link in a link", "x?url=HTTPS%253A%252F%252Fa.b%252Fs%252F0a1b", "x?url=<redacted-url>");
    row("link to a server", "bad node trojan://pa$$@a.b:443#x", "bad node <redacted-url>");
    row("e-mail", "mail ann.b+c@example.co.uk now", "mail <redacted-email> now");
    row("IPv4", "to 10.0.0.1, 1.2.3.4.5", "to <redacted-ip>, 1.2.3.4.5");
    row("IPv4 at the end", "lost 203.0.113.7.", "lost <redacted-ip>.");
    row("IPv6", "to 2001:db8::1 now", "to <redacted-ip> now");
    row("short IPv6", "fe80::1%en0, [::1]:80, 2001:db8::/32",
        "<redacted-ip>%en0, [<redacted-ip>]:80, <redacted-ip>/32");
    row("no IPv6", "std::string a::get :: line:12:5: bad:", "std::string a::get :: line:12:5: bad:");
    row("host", "连接api-1.example.com:8443失败", "连接<redacted-host>失败");
    row("Windows user", "in C:\\Users\\ann\\x", "in C:\\Users\\<user>\\x");
    row("authorization", "Authorization: Bearer abc x; next", "authorization=<redacted>; next");
    row("state of TUN", "tun_authorization: none", "tun_authorization: none");
    row("bearer", "sent Bearer abc, next", "sent bearer <redacted>, next");
    row("token", "Token: abc", "Token=<redacted>");
    row("longer key", "refresh_token=abc; newPassword = x", "refresh_token=<redacted>; newPassword=<redacted>");
    row("JSON", R"({"password":"a,b;c","n":1})", R"({"password=<redacted>,"n":1})");
    row("JSON in JSON", R"(x {\"token\":\"a\\\"b,c\",\"n\":1})", R"(x {\"token=<redacted>,\"n\":1})");
    row("key in a link", "a%26token%3Dabc", "a%26token=<redacted>");
    row("no ASCII blanks", "password\u00a0=\u00a0abc", "password=<redacted>");
    row("server", "server=a.b.c, sni: x", "server=<redacted>, sni=<redacted>");
    row("broken text", "token=abc" + QString(QChar(0xd800)), "token=<redacted>");
    row("longest", QString(2048, 'x'), QString(2048, 'x'));
    row("too long", QString(2049, 'x'), QString(2048, 'x') + "<truncated>");
  }
  void scrubsTexts() {
    QFETCH(QString, text);
    QTEST(scrubLogText(text), "clean");
  }

  void aHomeWithAnyLettersIsHidden() {
    qputenv("HOME", "/Users/J\u00f6rg \U0001F600.x");
    for (const char *text : {"/Users/J\u00f6rg \U0001F600.x/a", R"(\/Users\/J\u00F6rg \ud83d\ude00.x/a)",
                             "%2FUsers%2FJ%C3%B6rg%20%F0%9F%98%80.x/a"})
      QCOMPARE(scrubLogText(text), "<home>/a");
  }

  void withoutAHomeNothingIsReplaced() {
    for (const char *home : {"", "/"}) {
      qputenv("HOME", home);
      QCOMPARE(scrubLogText("/home/ann/x"), "/home/ann/x");
    }
  }

  // A text made to keep the search busy would stop the whole program.
  void aLongTextTakesNoTime_data() {
    QTest::addColumn<QString>("part");
    for (const char *part : {"a-", "a.", "1.", "ab:", "%ab", "a@", "token:\"\\"}) QTest::newRow(part) << part;
  }
  void aLongTextTakesNoTime() {
    QFETCH(QString, part);
    const QString text = "token=abc\n" + part.repeated(1'000'000);
    const WorkingTime timer;
    QVERIFY(!scrubLogText(text).contains("abc"));
    QVERIFY(!hideCredentials(text).contains("abc"));
    QVERIFY2(timer.elapsed() < 2000, qPrintable(QString::number(timer.elapsed())));
  }

  void manyBlanksHideNoSecret() {
    for (const QString blank : {" ", "%20"}) {
      const QString text = "token=abc\nbearer" + blank.repeated(60'000 / blank.size()) + "abc";
      QVERIFY(!scrubLogText(text).contains("abc"));
      QVERIFY(!hideCredentials(text).contains("abc"));
    }
  }

  void redactsFields() {
    const Json fields = parseJson(
        R"({"Password":1,"User-Token":"a","refresh_token":"a","client_secret":null,"AUTH_DATA":["a"],"server":"a",)"
        R"("accessToken":"a","tokens":3,"hostname":"x","secretive":true,"ratio":0.5,"none":null,)"
        R"("tun_authorization":"none","a.example.com":[{"profile":"a","note":"at 10.0.0.1"},"b@example.com"]})");
    QCOMPARE(
        dumpJson(redactLogFields(fields)),
        R"({"Password":"<redacted>","User-Token":"<redacted>","refresh_token":"<redacted>",)"
        R"("client_secret":"<redacted>","AUTH_DATA":"<redacted>","server":"<redacted>",)"
        R"("accessToken":"<redacted>","tokens":3,"hostname":"x","secretive":true,"ratio":0.5,"none":null,)"
        R"("tun_authorization":"none","<redacted-host>":[{"profile":"<redacted>","note":"at <redacted-ip>"},"<redacted-email>"]})");
  }

  void normalizesEventNames_data() {
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("clean");
    QTest::newRow("cleaned") << "  Core Start!!  "
                             << "core_start_";
    QTest::newRow("clean") << "api.config-cache.used_2"
                           << "api.config-cache.used_2";
    QTest::newRow("blank") << "  "
                           << "unknown";
    QTest::newRow("long") << QString(100, 'a') << QString(80, 'a');
  }
  void normalizesEventNames() {
    QFETCH(QString, name);
    QTEST(normalizeEventName(name), "clean");
  }

  void hidesCredentialsInReadableLines_data() {
    QTest::addColumn<QString>("line");
    QTest::addColumn<QString>("clean");
    const auto row = [](const char *name, const QString &line, const QString &clean) {
      QTest::newRow(name) << line << clean;
    };
    row("nothing to hide", "12:30:00 wrote config.yaml for 10.0.0.1:80", "12:30:00 wrote config.yaml for 10.0.0.1:80");
    row("URL", "find https://ann:p@w@a.b:8443/s/0a1b?x=1 proxy: true", "find https://a.b:8443 proxy: true");
    row("query only", "http://a.b?0a1b", "http://a.b");
    row("IPv6 host", "http://ann:pw@[::1]:80/s/0a1b", "http://[::1]:80");
    row("in JSON", R"({"u":"https:\/\/a.b\/s\/0a1b"})", R"({"u":"https:\/\/a.b"})");
    row("in a link", "open https%3A%2F%2Fann%3Apw%40a.b%3A80%2Fs%2F0a1b now", "open https%3A%2F%2Fa.b%3A80 now");
    row("link around it", "tarsil://install?url=https%3A%2F%2Fa.b%2Fs", "tarsil://install");
    row("node", "bad vmess://eyJhZGQiOiJhLmIiLCJpZCI6IjBhMWIifQ== or ss://YWVzLTI1Ni1nY206cHc=@a.b:443#x",
        "bad vmess://<redacted> or ss://<redacted>");
    row("node with a plain password", "trojan://pa55@a.b:443#x", "trojan://a.b:443");
    row("DNS server", "tls://dns.example.com:853 rcode://success", "tls://dns.example.com:853 rcode://success");
    row("file", "file:///opt/tarsil/pages/x.qml:3: fault", "file:///opt/tarsil/pages/x.qml:3: fault");
    row("secrets", "token: abc; Authorization=x y; server: a.b",
        "token=<redacted>; authorization=<redacted>; server: a.b");
  }
  void hidesCredentialsInReadableLines() {
    QFETCH(QString, line);
    QTEST(hideCredentials(line), "clean");
  }
};
QTEST_GUILESS_MAIN(RedactionTest)
#include "redaction_test.moc"

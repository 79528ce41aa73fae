#include "site_message.h"

#include <QTest>

#include "reader.h"
#include "site_message_controller.h"

using namespace std::chrono_literals;

class SiteMessageTest : public QObject {
  Q_OBJECT

  inline static const char *path = "/api/v1/app/site-message/unread";

  SandboxBackend m_backend;
  MessageCatalog m_texts{"en"};

  struct Customer : Reader {
    using Reader::Reader;
    QString place() const { return messages.current()["place"].toString(); }

    SiteMessageController messages{services, backend.api, clock()};
  };

  qsizetype requests(const char *path = SiteMessageTest::path) const {
    return std::ranges::count_if(m_backend.requests(), [=](const Json &request) { return request["path"] == path; });
  }

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }
  void init() { m_backend.change(Json::object()); }

  void findsTheList_data() {
    QTest::addColumn<QString>("reply");
    QTest::addColumn<QList<qint64>>("ids");
    using Ids = QList<qint64>;
    QTest::newRow("items") << R"({"status":1,"data":{"items":[{"id":1,"marquee_text":"a"}]}})" << Ids{1};
    QTest::newRow("text") << R"({"status":"1","list":[{"id":"2","marquee_text":"a"}]})" << Ids{2};
    QTest::newRow("bare") << R"([{"message_id":3,"marquee_text":"a"},{"id":3,"marquee_text":"b"}])" << Ids{3};
    QTest::newRow("unreadable")
        << R"([{"id":"x","message_id":1,"marquee_text":"a"},{"id":2},{"id":3,"marquee_text":" "},7])" << Ids();
  }
  void findsTheList() {
    QFETCH(const QString, reply);
    QList<qint64> ids;
    for (const SiteMessage &message : parseUnreadSiteMessages(parseJson(reply.toUtf8()))) ids << message.id;
    QTEST(ids, "ids");
  }

  void refusesWhatIsNoAnswer() {
    const Json list{{{"id", 1}, {"marquee_text", "a"}}};
    QVERIFY_THROWS_EXCEPTION(SiteMessageException, parseUnreadSiteMessages({{"status", 0}, {"data", list}}));
    QVERIFY_THROWS_EXCEPTION(SiteMessageException, parseUnreadSiteMessages({{"status", 1}, {"data", "none"}}));
  }

  void fillsInWhatIsMissing() {
    const SiteMessage message = readSiteMessages({{{"message_id", "42"}, {"marquee_text", " Hello "}}}).value(0);
    QCOMPARE(message, (SiteMessage{.id = 42, .marqueeText = "Hello", .detailText = "Hello"}));
    QCOMPARE(readSiteMessages(Json::array({message})), QList{message});
  }

  void takesItsTimeForLongTexts() {
    QCOMPARE(marqueeTime(QString(10, 'a')), 7s);
    QCOMPARE(marqueeTime(QString(70, 'a')), 10s);
    QCOMPARE(marqueeTime(QString(200, 'a')), 16s);
    QCOMPARE(marqueeTime(QStringLiteral("👩‍👩‍👧").repeated(70)), 10s);
  }

  void whatWasReadDoesntComeBack() {
    const auto disk = std::make_shared<const ProgramHome>();
    {
      Customer customer(m_backend, disk);
      customer.signIn();
      QTRY_COMPARE(customer.place(), "1/3");
      // This one leads to a page.
      customer.messages.open();
      QCOMPARE(customer.state.currentPageLabelProvider.read(), PageLabel::orders);
      QTRY_COMPARE(customer.place(), "1/2");
      QVERIFY(customer.messages.current()["text"].toString().startsWith("From Saturday"));

      customer.messages.next();
      customer.messages.open();
      QCOMPARE(customer.shown->properties()["title"].toString(), "Message");
      QTRY_COMPARE(customer.place(), "1/1");
      customer.close(true);
      QTest::qWait(50);
      QCOMPARE(requests("/api/v1/app/site-message/read"), 2);
    }
    // What was kept is there before anybody answers.
    m_backend.change({{"answers", {{path, {{"delay", 500}}}}}});
    Customer customer(m_backend, disk);
    customer.signIn();
    QCOMPARE(customer.place(), "1/1");
    customer.app.clearSession();
    QVERIFY(customer.messages.current().isEmpty());
  }

  void asksWhileSomebodyLooks() {
    m_backend.change({{"answers", {{path, {{{"status", 500}}, {{"status", 500}}}}}}});
    Customer customer(m_backend);
    customer.foreground.setWindowActive(false);
    const auto before = requests();
    customer.signIn();
    QTest::qWait(100);
    QCOMPARE(requests(), before);
    customer.foreground.setWindowActive(true);
    QTRY_VERIFY(requests() > before);
    QTRY_COMPARE(customer.messages.current().size(), 0);
    QTest::qWait(200);

    const auto comesBack = [&](std::chrono::minutes later) {
      customer.later += later;
      const auto before = requests();
      customer.foreground.setWindowActive(false);
      customer.foreground.setWindowActive(true);
      QTest::qWait(200);
      return requests() > before;
    };
    QVERIFY(!comesBack(4min));
    QVERIFY(comesBack(1min));
    QVERIFY(!comesBack(9min));
    QVERIFY(comesBack(1min));
    QTRY_VERIFY(!customer.messages.current().isEmpty());
    QVERIFY(!comesBack(4min));
    QVERIFY(comesBack(1min));
  }
};
QTEST_GUILESS_MAIN(SiteMessageTest)
#include "site_message_test.moc"

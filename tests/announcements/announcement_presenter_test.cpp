#include "announcement_presenter.h"

#include <QTest>

#include "reader.h"

using std::chrono::days;

class AnnouncementPresenterTest : public QObject {
  Q_OBJECT

  inline static const char *path = "/api/v1/user/notice/fetch";

  SandboxBackend m_backend;
  MessageCatalog m_texts{"en"};

  struct Customer : Reader {
    using Reader::Reader;
    AnnouncementCenter &center() const { return *shown->properties()["center"].value<AnnouncementCenter *>(); }

    AnnouncementPresenter presenter{services, backend.api, clock()};
  };

  qsizetype requests() const {
    return std::ranges::count_if(m_backend.requests(), [](const Json &request) { return request["path"] == path; });
  }

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }
  void init() { m_backend.change(Json::object()); }

  void popsUpOnceADay() {
    Customer customer(m_backend);
    customer.signIn();
    QTRY_COMPARE(customer.shownCount, 1);
    QCOMPARE(customer.center().count(), 1);
    QVERIFY(customer.center().title().startsWith("Maintenance"));
    customer.close();

    const auto connectAnew = [&] {
      customer.state.runTimeProvider.set(std::nullopt);
      customer.state.runTimeProvider.set(0);
    };
    QTRY_VERIFY(!customer.shown);
    connectAnew();
    QTest::qWait(100);
    QCOMPARE(customer.shownCount, 1);
    customer.later = days(1);
    connectAnew();
    QTRY_COMPARE(customer.shownCount, 2);
  }

  void waitsUntilNothingLiesOverThePage() {
    Customer customer(m_backend);
    const auto before = requests();
    customer.dialogs.setOpen(true);
    customer.signIn();
    QTest::qWait(100);
    QCOMPARE(requests(), before);
    customer.foreground.setWindowActive(false);
    customer.dialogs.setOpen(false);
    QTest::qWait(100);
    QCOMPARE(requests(), before);

    // Who leaves while it loads finds it when he is back.
    m_backend.change({{"answers", {{path, {{{"delay", 300}}}}}}});
    customer.foreground.setWindowActive(true);
    QTest::qWait(100);
    customer.foreground.setWindowActive(false);
    QTest::qWait(500);
    QCOMPARE(customer.shownCount, 0);
    customer.foreground.setWindowActive(true);
    QTRY_COMPARE(customer.shownCount, 1);
  }

  void staysSilentUntilTomorrow() {
    const auto disk = std::make_shared<const ProgramHome>();
    {
      Customer customer(m_backend, disk);
      customer.signIn();
      QTRY_COMPARE(customer.shownCount, 1);
      customer.center().setSilent(true);
      QVERIFY(customer.center().isSilent());
    }
    Customer customer(m_backend, disk);
    // The other host serves him today.
    m_backend.change({{"refuse", {"a"}}});
    customer.signIn();
    QTest::qWait(300);
    QCOMPARE(customer.shownCount, 0);
    customer.presenter.open();
    QTRY_COMPARE(customer.shownCount, 1);
    QVERIFY(customer.center().isSilent());
    customer.close();
    QTRY_VERIFY(!customer.shown);

    customer.later = days(1);
    customer.presenter.requestCheck();
    QTRY_COMPARE(customer.shownCount, 2);
  }

  void showsAllToWhoAsks() {
    Customer customer(m_backend);
    customer.presenter.open();
    QCOMPARE(customer.toast(), "Latest announcements are unavailable in offline mode");
    customer.signIn("classic@tarsil.test");
    customer.presenter.open();
    QVERIFY(customer.presenter.isOpening());
    QTRY_COMPARE(customer.shownCount, 1);
    QVERIFY(!customer.presenter.isOpening());

    AnnouncementCenter &center = customer.center();
    QCOMPARE(center.count(), 7);
    center.step(-1);
    QCOMPARE(center.index(), 0);
    center.step(1);
    QCOMPARE(center.title(), "New routes to Tokyo and Osaka");
    QVERIFY(center.beginning().contains("\nJapan 05 Osaka for large downloads"));
    QVERIFY(center.picture().path().endsWith(".png"));
    center.openLink(QUrl("https://example.com/a?b=%2F"));
    QTRY_COMPARE(customer.openedPages, QStringList{"https://example.com/a?b=%2F"});

    customer.app.setOfflineMode(true);
    QTRY_VERIFY(!customer.shown);
    customer.app.setOfflineMode(false);
    customer.presenter.open();
    QTRY_COMPARE(customer.shownCount, 2);
    customer.app.clearSession();
    QTRY_VERIFY(!customer.shown);
  }

  void tellsOfAFailureOnlyToWhoAsked() {
    m_backend.change({{"answers", {{path, {{"status", 500}, {"body", {{"message", "Come back later"}}}}}}}});
    Customer customer(m_backend);
    const auto before = requests();
    customer.signIn();
    QTRY_VERIFY(requests() > before);
    QTest::qWait(300);
    QCOMPARE(customer.toast(), "");
    const auto after = requests();
    customer.presenter.requestCheck();
    QTest::qWait(100);
    QCOMPARE(requests(), after);
    customer.presenter.open();
    QTRY_COMPARE(customer.toast(), "Come back later");

    m_backend.change({{"answers", {{path, {{"status", 200}, {"body", {{"data", Json::array()}}}}}}}});
    Customer other(m_backend);
    other.signIn();
    other.presenter.open();
    QTRY_COMPARE(other.toast(), "No announcements");
  }
};
QTEST_GUILESS_MAIN(AnnouncementPresenterTest)
#include "announcement_presenter_test.moc"

#include "announcement.h"

#include <QTest>

#include "failures.h"

class AnnouncementTest : public QObject {
  Q_OBJECT

  inline static const QUrl address{"https://api.test/api/v1/user/notice/fetch?current=1"};

  static Announcement read(const Json &entry) {
    Json whole{{"id", 1}, {"title", "News"}};
    whole.update(entry);
    return parseAnnouncementPage(address, {{"data", {whole}}}).announcements.value(0);
  }

 private slots:
  void leavesOutWhatCantBeRead() {
    const Json data{{{"id", "7"}, {"title", "  More nodes "}}, {{"id", 8}}, {{"title", "Without a number"}}, "news"};
    const AnnouncementPage page = parseAnnouncementPage(address, {{"data", data}, {"total", 1}});
    QCOMPARE(page.announcements.size(), 1);
    QCOMPARE(page.announcements[0].id, 7);
    QCOMPARE(page.announcements[0].title, "More nodes");
    QCOMPARE(page.total, 1);
    QVERIFY_THROWS_EXCEPTION(XboardAuthException, parseAnnouncementPage(address, {{"data", nullptr}}));
  }

  void believesNoTotalThatCantBe() {
    const auto total = [](const Json &told) {
      return parseAnnouncementPage(address, {{"data", {{{"id", 1}, {"title", "News"}}}}, {"total", told}}).total;
    };
    QCOMPARE(total(5'000'000), 1'000'000);
    QCOMPARE(total(0), 1);
    QCOMPARE(total(nullptr), 1);
  }

  void takesPicturesFromTheWebAlone_data() {
    QTest::addColumn<QString>("image");
    QTest::addColumn<QString>("url");
    QTest::newRow("path") << "/pictures/a.png"
                          << "https://api.test/pictures/a.png";
    QTest::newRow("elsewhere") << "http://cdn.test/a.png"
                               << "http://cdn.test/a.png";
    QTest::newRow("file") << "file:///etc/passwd"
                          << "";
    QTest::newRow("data") << "data:image/png;base64,AAAA"
                          << "";
    QTest::newRow("none") << " "
                          << "";
  }
  void takesPicturesFromTheWebAlone() {
    QFETCH(const QString, image);
    QTEST(read({{"img_url", image}}).imageUrl.toString(), "url");
    QTEST(read({{"img_url", nullptr}, {"image_url", image}}).imageUrl.toString(), "url");
  }

  void isAnotherVersionOnceAnythingHasChanged() {
    const QString version = read(Json::object()).version;
    QCOMPARE(read({{"created_at", 1}}).version, version);
    for (const Json &change : QList<Json>{{{"title", "Old news"}},
                                          {{"content", "<p>Read on</p>"}},
                                          {{"tags", {"弹窗"}}},
                                          {{"img_url", "/a.png"}},
                                          {{"updated_at", 1}},
                                          {{"version", 2}},
                                          {{"revision", "b"}}})
      QVERIFY2(read(change).version != version, dumpJson(change).constData());
    QVERIFY(read({{"tags", "new, 弹窗"}}).popsUp);
  }
};
QTEST_GUILESS_MAIN(AnnouncementTest)
#include "announcement_test.moc"

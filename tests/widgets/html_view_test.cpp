#include "test_window.h"

class HtmlViewTest : public QObject {
  Q_OBJECT

 private slots:
  void leavesLinksToThePage_data() {
    QTest::addColumn<QString>("link");
    QTest::addColumn<QUrl>("address");
    QTest::newRow("whole") << "https://example.com/?a=1&amp;lt=2#x%20y" << QUrl("https://example.com/?a=1&lt=2#x%20y");
    QTest::newRow("seen from the base") << "news" << QUrl("https://api.example.com/news");
    QTest::newRow("refused") << "file:///etc/passwd" << QUrl();
  }
  void leavesLinksToThePage() {
    QFETCH(QString, link);
    TestWindow page;
    page.engine.rootContext()->setContextProperty("origin", "https://api.example.com");
    page.engine.rootContext()->setContextProperty("source", "<a href=\"" + link + "\">here it is</a>");
    page.show(R"(HtmlView { objectName: "view"; width: 300; html: source; base: origin
                   property url address; onLinkChosen: chosen => address = chosen })");
    QTRY_VERIFY(page.item("view")->height() > 10);
    QTest::mouseClick(page.window.get(), Qt::LeftButton, {}, {20, 12});
    QTEST(page.item("view")->property("address").toUrl(), "address");
  }

  void theKeyboardComesToEachLink() {
    TestWindow page;
    page.engine.rootContext()->setContextProperty("origin", "https://example.com");
    page.engine.rootContext()->setContextProperty(
        "source",
        "<p>Read <a href='/a'>how it <b>goes</b> on in the next line</a> and <a href='/b'>that</a>.</p>"
        "<p><a href='/c'>More</a></p>");
    page.show(R"(HtmlView { objectName: "view"; width: 200; html: source; base: origin
                   property var chosen: []; onLinkChosen: address => chosen = chosen.concat(address) })");
    QStringList words, addresses;
    for (int i = 0; i < 3; ++i) {
      page.press(Qt::Key_Tab);
      words.append(page.window->activeFocusItem()->property("words").toString());
      page.press(Qt::Key_Return);
    }
    for (const QVariant &address : page.item("view")->property("chosen").toList()) addresses.append(address.toString());
    QCOMPARE(words, QStringList({"how it goes on in the next line", "that", "More"}));
    QCOMPARE(addresses, QStringList({"https://example.com/a", "https://example.com/b", "https://example.com/c"}));
  }

  void isReadAloudWithoutItsMarkup() {
    TestWindow page;
    page.show(R"(HtmlView { objectName: "view"; width: 300; html: "<p>Only <b>today</b></p>"; base: "about:blank" })");
    QStringList names;
    for (QQuickItem *part : page.item("view")->childItems().constFirst()->childItems())
      if (const QAccessibleInterface *known = QAccessible::queryAccessibleInterface(part))
        names.append(known->text(QAccessible::Name));
    QVERIFY2(names.contains("Only today"), qPrintable(names.join(u'|')));
  }

  void standsInALayout() {
    TestWindow page;
    page.show(R"(ColumnLayout { anchors.fill: parent; Panel {
                   HtmlView { objectName: "view"; Layout.fillWidth: true; html: "<p>One</p><p>Two</p>"; base: "about:blank" } } })");
    QTRY_VERIFY(page.item("view")->height() > 50);
  }
};
QTEST_MAIN(HtmlViewTest)
#include "html_view_test.moc"

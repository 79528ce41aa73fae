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

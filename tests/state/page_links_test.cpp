#include "page_links.h"

#include <QTest>

class PageLinksTest : public QObject {
  Q_OBJECT
 private slots:
  void namesAPage_data() {
    QTest::addColumn<std::optional<PageLabel>>("page");
    const auto row = [](const char *link, std::optional<PageLabel> page) { QTest::newRow(link) << page; };
    row("tarsil://page/nodes", PageLabel::proxies);
    row("tarsil://page/orders/17", PageLabel::orders);
    row("app/plans", PageLabel::profiles);
    row("/app/plans", PageLabel::profiles);
    row("tarsil://page", {});
    row("tarsil://install-config/nodes", {});
    row("https://tarsil.test/app/nodes", {});
    row("//app/nodes", {});
    row("app/Nodes", {});
    row("app/nodes/3", {});
    row("message/42", {});
    row("", {});
  }
  void namesAPage() {
    QFETCH(std::optional<PageLabel>, page);
    QCOMPARE(pageLabelForLink(QTest::currentDataTag()), page);
  }
};
QTEST_GUILESS_MAIN(PageLinksTest)
#include "page_links_test.moc"

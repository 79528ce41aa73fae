#include <QTemporaryDir>

#include "../widgets/test_window.h"
#include "app_state.h"
#include "navigation.h"
#include "toast_host.h"

// The frame around the pages, with pages of the test's own.
class ShellTest : public QObject {
  Q_OBJECT

  // Holds a note that the user may write, and opens another page above itself.
  static constexpr char pageView[] = R"(
    import QtQuick
    import QtQuick.Controls
    import Tarsil.Widgets
    AppScaffold {
      id: page
      required property string name
      objectName: "page-" + name
      title: name
      Column {
        AppTextField { objectName: "note"; label: "Note" }
        TextButton { objectName: "open"; text: "Open"; onClicked: page.StackView.view.open(details, {}, null) }
      }
      Component { id: details; AppScaffold { objectName: "details"; title: "Details" } }
    })";

  struct Shell {
    explicit Shell(int width) : window({width, 800}) {
      QFile file(folder.filePath("TestPage.qml"));
      file.open(QFile::WriteOnly);
      file.write(pageView);
      file.close();
      window.engine.rootContext()->setContextProperty("pages", &navigation);
      window.show(R"(Shell { objectName: "shell"; anchors.fill: parent; focus: true; navigation: pages })",
                  QUrl("qrc:/Tarsil/App/"));
    }

    Page page(PageLabel label) const {
      return {label, QUrl::fromLocalFile(folder.filePath("TestPage.qml")).toString(), {{"name", nameOf(label)}}};
    }
    QQuickItem *shown(PageLabel label) const {
      QQuickItem *page = window.item("page-" + nameOf(label));
      return page && page->isVisible() ? page : nullptr;
    }

    const QTemporaryDir folder;
    AppState state{Config()};
    ToastHost toasts;
    Navigation navigation{state,
                          toasts,
                          {page(PageLabel::dashboard), page(PageLabel::profiles), page(PageLabel::proxies),
                           page(PageLabel::requests), page(PageLabel::logs)}};
    TestWindow window;
  };

 private slots:
  void everyWayLeadsToTheSamePage_data() {
    QTest::addColumn<int>("width");
    QTest::addColumn<QStringList>("clicks");
    QTest::addColumn<PageLabel>("page");
    QTest::newRow("side bar") << 601 << QStringList{"side-bar-proxies"} << PageLabel::proxies;
    QTest::newRow("more") << 601 << QStringList{"side-bar-more", "more-requests"} << PageLabel::requests;
    QTest::newRow("bottom menu") << 600 << QStringList{"bottom-menu-profiles"} << PageLabel::profiles;
    QTest::newRow("sheet") << 600 << QStringList{"bottom-menu-mine", "tarsil-mobile-mine-proxies"} << PageLabel::proxies;
    QTest::newRow("more, in the sheet") << 600 << QStringList{"bottom-menu-mine", "tarsil-mobile-mine-requests"}
                                        << PageLabel::requests;
  }
  void everyWayLeadsToTheSamePage() {
    QFETCH(int, width);
    QFETCH(QStringList, clicks);
    QFETCH(PageLabel, page);
    Shell shell(width);
    QTRY_VERIFY(shell.shown(PageLabel::dashboard));

    for (const QString &name : clicks) shell.window.click(name);

    QTRY_VERIFY(shell.shown(page));
    QTRY_VERIFY(!shell.shown(PageLabel::dashboard));
    QCOMPARE(shell.state.currentPageLabelProvider.read(), page);
  }
};
QTEST_MAIN(ShellTest)
#include "shell_test.moc"

#include <QtCore/private/qabstractanimation_p.h>

#include <QTemporaryDir>

#include "../widgets/test_window.h"
#include "app_state.h"
#include "navigation.h"
#include "records/app_settings.h"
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
        ProgressRing { visible: page.name === "proxies" }
        TextButton { objectName: "open"; text: "Open"; onClicked: page.StackView.view.open(details, {}, null) }
      }
      ScrollList { objectName: "list"; y: 400; height: 100; model: 50; delegate: Item { implicitHeight: 20 } }
      Component { id: details; AppScaffold { objectName: "details"; title: "Details" } }
    })";

  struct Shell {
    explicit Shell(int width) : window({width, 800}) {
      QFile file(folder.filePath("TestPage.qml"));
      file.open(QFile::WriteOnly);
      file.write(pageView);
      file.close();
      window.engine.rootContext()->setContextProperty("pages", &navigation);
      window.show(R"(Shell { objectName: "shell"; anchors.fill: parent; focus: true; navigation: pages
                       header: Item { implicitHeight: 80 }
                       banner: Item { implicitHeight: 20 } })",
                  QUrl("qrc:/Tarsil/App/"));
    }

    Page page(PageLabel label) const {
      return {label, QUrl::fromLocalFile(folder.filePath("TestPage.qml")).toString(), {{"name", nameOf(label)}}};
    }
    QQuickItem *shown(PageLabel label) const {
      QQuickItem *page = window.item("page-" + nameOf(label));
      return page && page->isVisible() ? page : nullptr;
    }

    QString focus() const { return window.window->activeFocusItem()->objectName(); }

    const QTemporaryDir folder;
    AppState state;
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
    QTest::newRow("sheet") << 600 << QStringList{"bottom-menu-mine", "tarsil-mobile-mine-proxies"}
                           << PageLabel::proxies;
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

  void resizingAndOtherPagesLeaveAPageAsItIs() {
    Shell shell(1000);
    shell.window.click("side-bar-proxies");
    QTRY_VERIFY(shell.shown(PageLabel::proxies));
    QQuickItem *const page = shell.shown(PageLabel::proxies);
    shell.window.click("note");
    shell.window.type("abc");
    shell.window.click("open");
    QTRY_VERIFY(shell.window.item("details"));

    for (const int width : {600, 1000, 400}) {
      shell.window.window->resize(width, 800);
      QTRY_COMPARE(shell.window.item("shell")->width(), width);
      QVERIFY(shell.window.item("details")->isVisible());
      QTRY_COMPARE(shell.window.item("details")->mapToScene({}).y(), width > 600 ? 100 : 20);
      for (const PageLabel label : {PageLabel::profiles, PageLabel::proxies}) {
        shell.state.currentPageLabelProvider.set(label);
        QTRY_COMPARE(shell.window.item("details")->isVisible(), label == PageLabel::proxies);
      }
    }

    shell.window.press(Qt::Key_Escape);
    QTRY_VERIFY(!shell.window.item("details"));
    QCOMPARE(shell.shown(PageLabel::proxies), page);
    QCOMPARE(shell.window.item("note")->property("text"), "abc");
  }

  void theKeyboardGoesOnInThePageWhenItsMenuGoes() {
    Shell shell(500);
    QTRY_VERIFY(shell.window.item("note"));
    shell.window.item("note")->forceActiveFocus();
    for (const auto &[entry, width] : {std::pair("bottom-menu-dashboard", 1000), {"side-bar-dashboard", 500}}) {
      QTRY_VERIFY(shell.window.item(entry));
      shell.window.item(entry)->forceActiveFocus();
      shell.window.window->resize(width, 800);
      QTRY_COMPARE(shell.focus(), "note");
    }
  }

  void theSheetGoesWithTheNarrowLayout() {
    Shell shell(500);
    shell.window.click("bottom-menu-mine");
    QTRY_VERIFY(shell.window.item("tarsil-mobile-mine-sheet"));
    shell.window.window->resize(1000, 800);
    QTRY_VERIFY(!shell.window.item("tarsil-mobile-mine-sheet"));
    shell.window.click("side-bar-proxies");
    QTRY_VERIFY(shell.shown(PageLabel::proxies));
  }

  void nothingMovesForWhatNobodySees() {
    Shell shell(1000);
    const auto moving = [] { return QUnifiedTimer::instance()->runningAnimationCount(); };
    shell.window.click("side-bar-proxies");
    QTRY_VERIFY(shell.shown(PageLabel::proxies));
    QTRY_VERIFY(moving() > 0);
    shell.state.currentPageLabelProvider.set(PageLabel::profiles);
    QTRY_COMPARE(moving(), 0);
  }

  void theDashboardAndPagesOfAnotherModeAreMadeAnew() {
    Shell shell(1000);
    QTRY_VERIFY(shell.shown(PageLabel::dashboard));
    const QPointer dashboard = shell.shown(PageLabel::dashboard);
    shell.window.click("side-bar-proxies");
    QTRY_VERIFY(!dashboard);

    const QPointer nodes = shell.shown(PageLabel::proxies);
    shell.state.offlineModeProvider.set(true);
    QTRY_VERIFY(!nodes);
    QTRY_VERIFY(shell.shown(PageLabel::proxies));
  }

  void theModeAndThePageMayChangeAtOnce() {
    Shell shell(1000);
    QTRY_VERIFY(shell.shown(PageLabel::dashboard));
    shell.state.offlineModeProvider.set(true);
    shell.state.currentPageLabelProvider.set(PageLabel::proxies);
    QTRY_VERIFY(shell.shown(PageLabel::proxies));
  }

  void backLeavesWhatIsOpenAndThenTheWindow() {
    Shell shell(1000);
    QTRY_VERIFY(shell.shown(PageLabel::dashboard));
    shell.window.click("open");
    QTRY_VERIFY(shell.window.item("details"));

    shell.window.press(Qt::Key_Back);
    QTRY_VERIFY(!shell.window.item("details"));
    shell.window.press(Qt::Key_Escape);
    QVERIFY(shell.window.window->isVisible());
    shell.window.press(Qt::Key_Back);
    QVERIFY(!shell.window.window->isVisible());
  }

  void pagesAreReachedByKeyboard_data() {
    QTest::addColumn<int>("width");
    QTest::addColumn<QString>("entry");
    QTest::newRow("side bar") << 1000 << "side-bar-dashboard";
    QTest::newRow("bottom menu") << 500 << "bottom-menu-dashboard";
  }
  void pagesAreReachedByKeyboard() {
    QFETCH(int, width);
    QFETCH(QString, entry);
    Shell shell(width);
    QTRY_VERIFY(shell.shown(PageLabel::dashboard));
    shell.window.window->resize(width, 300);  // the arrow keys choose, even where the side bar scrolls
    QTRY_VERIFY(shell.window.item(entry)->isVisible());
    for (int i = 0; i < 10 && shell.focus() != entry; ++i) shell.window.press(Qt::Key_Tab);
    QCOMPARE(shell.focus(), entry);

    shell.window.press(width > 600 ? Qt::Key_Down : Qt::Key_Left);
    shell.window.press(Qt::Key_Return);
    QTRY_VERIFY(shell.shown(PageLabel::profiles));

    // It goes on in the page.
    shell.window.press(Qt::Key_Tab);
    QVERIFY(shell.shown(PageLabel::profiles)->isAncestorOf(shell.window.window->activeFocusItem()));
  }

  void byKeyboardAPageBeginsAtItsBeginning() {
    Shell shell(1000);
    shell.window.click("side-bar-proxies");
    QTRY_VERIFY(shell.shown(PageLabel::proxies));
    for (int i = 0; i < 10 && shell.focus() != "open"; ++i) shell.window.press(Qt::Key_Tab);
    QCOMPARE(shell.focus(), "open");
    shell.window.item("list")->setProperty("contentY", 500);

    const auto goAwayAndBack = [&] {
      for (const PageLabel label : {PageLabel::profiles, PageLabel::proxies}) {
        shell.state.currentPageLabelProvider.set(label);
        QTRY_COMPARE(shell.state.currentPageLabelProvider.read(), label);
        QTRY_VERIFY(shell.window.item("page-" + nameOf(label)));
      }
    };
    goAwayAndBack();
    QCOMPARE(shell.focus(), "page-proxies");  // which takes the paging keys
    QCOMPARE(shell.window.item("list")->property("contentY"), 0);
    shell.window.press(Qt::Key_Tab);
    QCOMPARE(shell.focus(), "note");

    shell.window.click("open");
    QTRY_COMPARE(shell.focus(), "details");
    shell.window.press(Qt::Key_Tab);
    QVERIFY(shell.focus() != "details");
    goAwayAndBack();
    QCOMPARE(shell.focus(), "details");
  }

  void onlyPagesThatAreThereAreShown() {
    Shell shell(1000);
    shell.state.currentPageLabelProvider.set(PageLabel::proxies);
    shell.state.currentPageLabelProvider.set(PageLabel::orders);
    QCOMPARE(shell.state.currentPageLabelProvider.read(), PageLabel::proxies);
    QVERIFY(!shell.toasts.current().isNull());

    const auto keepLogs = [&](bool keep) {
      shell.state.appSettingProvider.update([=](AppSettingProps &settings) { settings.openLogs = keep; });
    };
    keepLogs(true);
    shell.window.click("side-bar-more");
    shell.window.click("more-logs");
    QTRY_VERIFY(shell.shown(PageLabel::logs));
    keepLogs(false);
    QTRY_VERIFY(shell.shown(PageLabel::dashboard));
  }
};
QTEST_MAIN(ShellTest)
#include "shell_test.moc"

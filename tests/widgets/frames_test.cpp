/*
 * Drives popups, scaffolds, page stacks, sheets, dialogs, announcements and lists in windows of
 * chosen sizes, since much of the layout depends on the width. Each test loads QML, acts by click,
 * key, wheel or property, and reads the outcome from named items. Transitions, scrolling and
 * speech take time, so steps that depend on them wait first, and a fixed wait gives unwanted
 * effects the time to show. Models and request objects are put into the QML context before the
 * page is loaded, because its bindings look them up by name.
 */
#include "../foundation/result_of.h"
#include "named_rows.h"
#include "record_list.h"
#include "speech.h"
#include "test_window.h"
#include "view_requests.h"

// Sends the event straight to the window at 100, 200, so the list under test has to lie there. An
// angle of 120 is one notch of a common wheel, and a negative one scrolls towards the end.
static void turnWheel(const TestWindow &page, int angle) {
  QWheelEvent wheel({100, 200}, {100, 200}, {}, {0, angle}, {}, {}, Qt::NoScrollPhase, false);
  QCoreApplication::sendEvent(page.window.get(), &wheel);
}

// Frames around pages, and what opens beside them.
class FramesTest : public QObject {
  Q_OBJECT

 private slots:
  void aPopupOpensBelowItsControl_data() {
    QTest::addColumn<int>("windowWidth");
    QTest::addColumn<int>("openerX");
    QTest::addColumn<int>("wantedWidth");
    QTest::addColumn<QRectF>("place");
    // The opener ends at 60 + 40 = 100 and the panel starts 6 below it. Its height is the content
    // of 150 with 16 of padding above and below, which makes 182.
    QTest::newRow("room enough") << 1000 << 300 << 340 << QRectF(300, 106, 340, 182);
    // A panel of 340 at 500 would leave the window, so it moves left until 12 stay free: 600 - 340
    // - 12 = 248.
    QTest::newRow("at the right edge") << 600 << 500 << 340 << QRectF(248, 106, 340, 182);
    QTest::newRow("at the left edge") << 600 << 5 << 340 << QRectF(12, 106, 340, 182);
    // With 12 free on both sides, 600 leaves 576 of the 700 wanted.
    QTest::newRow("wider than the window") << 600 << 100 << 700 << QRectF(12, 106, 576, 182);
    // One pixel below 600 the popup becomes a sheet across the whole width, standing on the lower
    // edge: 500 - 182 = 318.
    QTest::newRow("sheet in a narrow window") << 599 << 300 << 340 << QRectF(0, 318, 599, 182);
  }
  void aPopupOpensBelowItsControl() {
    QFETCH(int, windowWidth);
    QFETCH(int, openerX);
    QFETCH(int, wantedWidth);
    TestWindow page({windowWidth, 500});
    page.show(QByteArray(R"(Item { id: opener; x: %1; y: 60; width: 40; height: 40 }
                 AnchoredPopup { opener: opener; panelWidth: %2; visible: true
                   Rectangle { objectName: "content"; implicitHeight: 150; Layout.fillWidth: true } })")
                  .replace("%1", QByteArray::number(openerX))
                  .replace("%2", QByteArray::number(wantedWidth)));

    QFETCH(QRectF, place);
    const QQuickItem *content = page.item("content");
    // The content is the part that can be found by name, so its rectangle is widened by the
    // padding of 16 to get that of the panel.
    QTRY_COMPARE(content->mapRectToScene(content->boundingRect()).adjusted(-16, -16, 16, 16), place);
  }

  void aPopupGoesWithItsPage() {
    TestWindow page;
    page.show(R"(Item { objectName: "page"; anchors.fill: parent
                   Item { id: opener }
                   AnchoredPopup { opener: opener; visible: true; Text { objectName: "content"; text: "…" } } })");
    QTRY_VERIFY(page.item("content")->isVisible());
    page.item("page")->setVisible(false);
    // The content may be destroyed with its popup or merely hidden; both count as gone.
    QTRY_VERIFY(!page.item("content") || !page.item("content")->isVisible());
  }

  void searchesInTheTitleBar() {
    TestWindow page;
    page.show(R"(AppScaffold { objectName: "page"; anchors.fill: parent; title: "Logs"; searchable: true })");
    const QQuickItem *scaffold = page.item("page");
    const auto isSearching = [&] { return page.item("scaffold-search")->isVisible(); };

    page.click("scaffold-open-search");
    page.type("warn");
    QCOMPARE(scaffold->property("query"), "warn");

    // The same button works in two steps: with a query it empties it and the search stays open,
    // without one it closes the search.
    page.click("scaffold-clear-search");
    QCOMPARE(scaffold->property("query"), "");
    QVERIFY(isSearching());
    page.click("scaffold-clear-search");
    QVERIFY(!isSearching());

    page.click("scaffold-open-search");
    page.press(Qt::Key_Escape);
    QVERIFY(!isSearching());
    // After closing, typing must not reach the query of the hidden field.
    page.type("x");
    QCOMPARE(scaffold->property("query"), "");
    page.press(Qt::Key_F, Qt::ControlModifier);
    QVERIFY(isSearching());
  }

  void theFloatingButtonHidesWhileOneReadsDownwards() {
    TestWindow page({400, 400});
    page.show(R"(AppScaffold { anchors.fill: parent; scroller: lines
                   floatingButton: FloatingButton { objectName: "button"; text: "Up" }
                   ScrollArea { id: lines; anchors.fill: parent; contentHeight: 3000 } })");
    QVERIFY(page.item("button")->isVisible());
    turnWheel(page, -240);
    QTRY_VERIFY(!page.item("button")->isVisible());
    // One notch back is enough to show the button again, after two notches downwards hid it.
    turnWheel(page, 120);
    QTRY_VERIFY(page.item("button")->isVisible());
  }

  void theWheelComesToTheEndOfAList() {
    TestWindow page({400, 400});
    page.show(R"(ScrollList { objectName: "list"; anchors.fill: parent; topMargin: 10; bottomMargin: 20; model: 10
                   delegate: Item { width: 400; height: 100 } })");
    turnWheel(page, -12000);
    // Ten rows of 100 and the lower margin of 20 make 1020, less the view of 400 is 620. The upper
    // margin puts the start at -10. A hundred notches reach far past either end, so the list has
    // to stop exactly there.
    QTRY_COMPARE(page.item("list")->property("contentY"), 620.0);
    turnWheel(page, 12000);
    QTRY_COMPARE(page.item("list")->property("contentY"), -10.0);
  }

  void aPageGivesItsValueBack() {
    ViewRequests requests;
    TestWindow page;
    page.engine.rootContext()->setContextProperty("asker", &requests);
    page.show(R"(PageStack { id: stack; objectName: "stack"; anchors.fill: parent; requests: asker
                   initialItem: Item {} })");
    auto *stack = page.item("stack");
    const QString view = "Tarsil/Widgets/AppScaffold.qml";
    const SharedResult<QVariant> left(requests.show(view, {{"title", "List"}}));
    QTRY_COMPARE(stack->property("depth"), 2);
    const SharedResult<QVariant> wentBack(requests.show(view));
    QTRY_COMPARE(stack->property("depth"), 3);
    // The depth grows before the transition is over, so the click waits until the stack is no
    // longer busy.
    QTRY_COMPARE(stack->property("busy"), false);

    page.click("scaffold-back");
    // Going back answers the request on top with an invalid value. The page below is left with a
    // list, which answers the earlier request and leaves the initial item alone at depth 1.
    QVERIFY(!resultOf(wentBack.join()).isValid());
    QTRY_COMPARE(stack->property("busy"), false);
    QMetaObject::invokeMethod(stack, "leave", Q_ARG(QVariant, QStringList({"a", "b"})));
    QCOMPARE(resultOf(left.join()).toStringList(), QStringList({"a", "b"}));
    QCOMPARE(stack->property("depth"), 1);
  }

  // All of them at once, when the user signs out.
  void pagesGoWithoutAComplaint() {
    TestWindow page;
    page.show(R"(Loader { objectName: "home"; anchors.fill: parent; sourceComponent: PageStack {
                   objectName: "stack"; initialItem: view } }
                 Component { id: view; ScrollPage { id: first
                   ListRow { text: "Port"
                     TextButton { objectName: "opener"; text: "Change"; onClicked: first.StackView.view.open(view, {}, null) } }
                   ChoiceChips { value: 1; options: [{ value: 1, text: "One" }, { value: 2, text: "Two" }] } } })");
    // The guarded pointer becomes null when the stack is destroyed, so the test can wait for that
    // without touching a dead item.
    const QPointer stack = page.item("stack");
    page.click("opener");
    QTRY_COMPARE(stack->property("busy"), false);
    QCOMPARE(stack->property("depth"), 2);
    // Both pages go together with the stack here, without being popped one by one, while their
    // bindings still refer to one another.
    page.item("home")->setProperty("active", false);
    QTRY_VERIFY(!stack);
    // Runs one more round of events, so that what the teardown has queued happens while the window
    // still exists.
    QTest::qWait(0);
  }

  void theKeyboardGoesOnWhereItLeftThePage() {
    TestWindow page;
    page.show(R"(PageStack { id: stack; objectName: "stack"; anchors.fill: parent
                   initialItem: Column {
                     TextButton { text: "First" }
                     TextButton { objectName: "opener"; text: "Second"; onClicked: stack.open(next, {}, null) } }
                   Component { id: next; AppScaffold { title: "Next" } } })");
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Return);
    // The back button exists before the transition ends, so both are awaited; keys pressed earlier
    // could meet the old page.
    QTRY_VERIFY(page.item("scaffold-back") && !page.item("stack")->property("busy").toBool());
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Return);
    // The focus has to return to the second button, which opened the page, and not to the first
    // one in the column.
    QTRY_VERIFY(page.item("opener")->hasActiveFocus());
  }

  void aSheetOpensBesideThePageOrAboveIt_data() {
    QTest::addColumn<int>("windowWidth");
    QTest::addColumn<qreal>("left");
    // Above 600 the sheet takes the right 360 pixels, so it starts at 601 - 360 = 241. At 600 it
    // covers the page from 0.
    QTest::newRow("beside") << 601 << 241.0;
    QTest::newRow("above") << 600 << 0.0;
  }
  void aSheetOpensBesideThePageOrAboveIt() {
    QFETCH(int, windowWidth);
    TestWindow page({windowWidth, 500});
    page.show(R"(PageStack { id: stack; anchors.fill: parent; initialItem: Item {} }
                 Component { id: details; SheetFrame { objectName: "details"; title: "Connection" } }
                 Timer { interval: 50; running: true; onTriggered: stack.showSheet(details, {}) })");
    QFETCH(qreal, left);
    QTRY_VERIFY(page.item("details"));
    QTRY_COMPARE(page.item("details")->mapToScene({0, 0}).x(), left);

    // The two forms are closed by different buttons: beside the page the sheet has its own, above
    // it the one of a page.
    page.click(windowWidth > 600 ? "sheet-close" : "scaffold-back");
    QTRY_VERIFY(!page.item("details"));
  }

  void aDialogShowsWhatWentWrongBelowItsEdge() {
    TestWindow page({400, 400});
    page.show(R"(AppDialogFrame { visible: true; title: "Ticket"
                   Item { implicitHeight: 500 }
                   FailureNotice { objectName: "failure"; text: "" } })");
    // Visible alone is not enough, as the notice can be scrolled out: it must lie wholly within
    // the body of the dialog. The item of 500 above it in a window of 400 makes sure that it
    // starts out of view.
    const auto isSeen = [&] {
      const QQuickItem *failure = page.item("failure"), *body = page.item("dialog-body");
      return failure->isVisible() &&
             body->boundingRect().contains(failure->mapRectToItem(body, failure->boundingRect()));
    };
    // The same message comes twice with an empty one between, as after a second try. An empty text
    // hides the notice, which is what the comparison with the first character expects.
    for (const char *text : {"It failed", "", "It failed"}) {
      page.item("failure")->setProperty("text", text);
      QTRY_COMPARE(isSeen(), *text != 0);
      // Scrolls back to the top, so that the next message has to bring itself into view again.
      page.item("dialog-body")->setProperty("contentY", 0);
    }
  }

  void aScreenReaderSaysWhatADialogAsksWhatWentWrongAndWhatThereIsToPay() {
    TestWindow page;
    page.show(R"(ConfirmationDialog { id: question; title: "Delete"; message: "Delete this rule?" }
                 Button { objectName: "open"; onClicked: question.open() }
                 FailureNotice { objectName: "failure"; text: "" }
                 PaymentCode { objectName: "code"; text: "" })");
    // The spy has to listen before the dialog opens, or the first announcement would be lost.
    QSignalSpy said(&Speech::of(page.engine), &Speech::say);
    page.click("open");
    QTRY_COMPARE(said.count(), 1);
    QCOMPARE(said.takeFirst().first(), "Delete\nDelete this rule?");
    page.item("failure")->setProperty("text", "It failed");
    QTRY_COMPARE(said.count(), 1);
    QCOMPARE(said.takeFirst().first(), "It failed");
    page.item("code")->setProperty("text", "https://pay.invalid/1");
    QTRY_COMPARE(said.count(), 1);
    // The first announcement is not taken from the spy, so the count of 1 at the end proves that
    // neither the same code again nor its removal was spoken.
    page.item("code")->setProperty("text", "");
    page.item("code")->setProperty("text", "https://pay.invalid/1");
    page.item("code")->setProperty("text", "");  // it is paid
    QTest::qWait(50);
    QCOMPARE(said.count(), 1);
  }

  void whoPressesHearsWhatHasComeOfItThere() {
    TestWindow page;
    page.show(R"(TextButton { objectName: "elsewhere"; text: "Elsewhere" }
                 Panel { objectName: "panel"; y: 50; width: 400
                   TextButton { objectName: "refresh"; text: "Refresh" }
                   StatusView { objectName: "status"; text: "Nothing yet"
                     action: text ? "Retry" : ""; actionName: "retry" }
                   Notice { objectName: "notice"; visible: text !== ""; title: "Old"; text: "" }
                   NewsText { objectName: "line"; text: "A line"; visible: false }
                   Loader { objectName: "loader"; active: false; sourceComponent: Notice { text: "Made now" } } })");
    QSignalSpy said(&Speech::of(page.engine), &Speech::say);
    // The cases run in this order on one page, and their changes stay. The line, for example, is
    // made visible by one case before a later one changes its text.
    const struct {
      const char *focus, *item, *property;
      QList<QVariant> values;
      QStringList heard;
    } cases[] = {
        {"elsewhere", "status", "text", {"", "It failed"}, {}},
        {"refresh", "status", "text", {"", "It failed"}, {"It failed"}},
        {"retry", "status", "text", {"", "It failed"}, {"It failed"}},
        {"refresh", "status", "busy", {true}, {}},
        {"refresh", "notice", "text", {"Still shown"}, {"Old\nStill shown"}},
        {"refresh", "line", "visible", {true}, {"A line"}},
        {"refresh", "loader", "active", {true}, {"Made now"}},
        // A list is empty for a moment before it comes.
        {"refresh", "line", "text", {"Nothing", ""}, {}},
        // What is there as its panel opens is read with it.
        {"refresh", "panel", "visible", {false, true}, {}},
    };
    for (const auto &[focus, item, property, values, heard] : cases) {
      page.item(focus)->forceActiveFocus();
      for (const QVariant &value : values) {
        page.item(item)->setProperty(property, value);
        // Each value is handled before the next one is set, so a text that lasts for a moment
        // really occurs and is not overwritten unseen.
        QCoreApplication::processEvents();
      }
      // Long enough for announcements that come late, and for silence to mean that there is none.
      QTest::qWait(300);
      QStringList texts;
      for (const QVariantList &call : said) texts << call.first().toString();
      QCOMPARE(texts, heard);
      said.clear();
    }
  }

  void aListFollowsItsEndUntilTheUserScrolls() {
    TestWindow page({400, 400});
    page.show(R"(FollowToEndScrollView { id: list; objectName: "list"; anchors.fill: parent
                   model: ListModel { id: lines }
                   delegate: Text { height: 30; text: "line" }
                   onUserScrolled: follow = false }
                 Timer { interval: 20; running: true; repeat: true; onTriggered: lines.append({}) })");
    const QQuickItem *list = page.item("list");
    QTRY_VERIFY(list->property("contentY").toReal() > 200);
    // Rows of 30 are added all the time, and the list can pass 200 only by moving along with them.
    QCOMPARE(list->property("follow"), true);

    QWheelEvent up({100, 100}, {100, 100}, {0, 60}, {0, 120}, {}, {}, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(page.window.get(), &up);
    QTRY_COMPARE(list->property("follow"), false);
    // The first wait lets the wheel movement run out. During the second one lines are still added,
    // but the place must not change.
    QTest::qWait(200);
    const QVariant place = list->property("contentY");
    QTest::qWait(200);
    QCOMPARE(list->property("contentY"), place);
  }

  void theKeyboardScrollsAListFromWhereItIs() {
    TestWindow page({400, 400});
    page.show(R"(FollowToEndScrollView { objectName: "list"; anchors.fill: parent; focus: true; model: 100
                   onUserScrolled: follow = false
                   delegate: Pressable { required property int index; objectName: "row-" + index; height: 40
                     width: 400; focusPolicy: Qt.ClickFocus } })");
    const QQuickItem *list = page.item("list");
    // A hundred rows of 40 make 4000, less the view of 400 is 3600, with the rows 90 to 99 in
    // sight.
    QTRY_COMPARE(list->property("contentY"), 3600);
    page.press(Qt::Key_PageUp);
    const int row = list->property("currentIndex").toInt();
    // The page is counted from the rows in sight, about ten up from there. Counting from a current
    // row that was left at the start would give a row near 0.
    QVERIFY2(row > 70 && row < 92, qPrintable(QString::number(row)));
    QCOMPARE(list->property("follow"), false);
    page.press(Qt::Key_Up);
    QCOMPARE(page.window->activeFocusItem()->objectName(), QStringLiteral("row-%1").arg(row - 1));
  }

  void theKeyboardFindsTheRowsThatASearchHasLeft() {
    RecordList<int> rows([](int) { return QVariantMap(); });
    // The search keeps the last record alone: 99 rows hold 1 and just the hundredth holds 2.
    rows.update(QList<int>(99, 1) + QList<int>{2});
    TestWindow page({400, 400});
    page.engine.rootContext()->setContextProperty("rows", &rows);
    page.show(R"(TextButton { objectName: "search"; text: "Search" }
                 FollowToEndScrollView { objectName: "list"; y: 50; width: 400; height: 300; model: rows
                   delegate: Item { required property int index; objectName: "row-" + index; height: 40 } })");
    page.item("list")->forceActiveFocus(Qt::TabFocusReason);
    page.press(Qt::Key_End);
    QCOMPARE(page.window->activeFocusItem()->objectName(), "row-99");
    // The focus leaves the list before the search. Row 99 is gone when Tab comes back, so the
    // focus must land on the one row left, which now has index 0.
    page.press(Qt::Key_Backtab);
    rows.search([](int record) { return record == 2; });
    page.press(Qt::Key_Tab);
    QCOMPARE(page.window->activeFocusItem()->objectName(), "row-0");
  }

  void thePagingKeysMoveInAList() {
    TestWindow page({400, 400});
    page.show(R"(ScrollList { anchors.fill: parent; focus: true; model: 100
                   delegate: Pressable { required property int index; objectName: "row-" + index; height: 40
                     width: 400; focusPolicy: Qt.ClickFocus } })");
    // Ten rows of 40 fit into 400, and each step starts where the last one ended. Page up from 99
    // goes to 90, the first row of that page, and page down from 0 goes to 9, the last one.
    const std::pair<Qt::Key, const char *> steps[] = {
        {Qt::Key_End, "row-99"}, {Qt::Key_PageUp, "row-90"}, {Qt::Key_Home, "row-0"}, {Qt::Key_PageDown, "row-9"}};
    for (const auto &[key, row] : steps) {
      page.press(key);
      const QQuickItem *reached = page.window->activeFocusItem();
      QCOMPARE(reached->objectName(), row);
      QVERIFY(QRectF(0, 0, 400, 400).contains(reached->mapRectToScene(reached->boundingRect())));
    }
    // Not at the edge, which may fade.
    for (int i = 0; i < 5; ++i) page.press(Qt::Key_Down);
    // Five steps down from row 9 lead to row 14. Its lower edge must end at 360 or above, which
    // leaves the height of one row free below it.
    QVERIFY(page.window->activeFocusItem()->mapToScene({0, 40}).y() <= 360);
  }

  void theKeyboardStaysWithWhatMovesInAList() {
    TestWindow page({400, 400});
    NamedRows rows({});
    rows.setNames({"first", "second", "third"});
    page.engine.rootContext()->setContextProperty("rows", &rows);
    page.show(R"(ScrollList { anchors.fill: parent; focus: true; model: rows
                   delegate: Pressable { required property string name; objectName: name; height: 40; width: 400
                     focusPolicy: Qt.ClickFocus } })");
    // Moves from the first row to the second, whose name is then followed.
    page.press(Qt::Key_Down);
    // The focused row moves to the front and then to the end, while another name comes and goes
    // around it. The focus must follow the name and not the index.
    for (const QStringList &names : {QStringList{"second", "first", "third"}, {"new", "first", "third", "second"}}) {
      rows.setNames(names);
      QCOMPARE(page.window->activeFocusItem()->objectName(), "second");
    }
  }

  void aListAtItsEndStaysThereInANarrowerWindow() {
    TestWindow page({900, 600});
    page.show(R"(FollowToEndScrollView { objectName: "list"; anchors.fill: parent; model: 60
                   footer: Item { height: 84 }
                   delegate: AppText { required property int index; objectName: "row-" + index
                     text: "many words that need more lines where there is less room ".repeat(index % 7)
                     width: ListView.view.width } })");
    // Lists create delegates just near the view, so the last row can be missing. The footer below
    // it is not enough: the row itself has to lie wholly in the window.
    const auto isLastSeen = [&] {
      const QQuickItem *row = page.item("row-59");
      return row && QRectF(QPointF(), page.window->size()).contains(row->mapRectToScene(row->boundingRect()));
    };
    QTRY_VERIFY(isLastSeen());
    // A narrow window breaks the texts into more lines, so the rows above grow and push the end
    // away; the wide one shrinks them again. Both directions have to keep the end.
    for (const QSize size : {QSize(300, 200), QSize(900, 600), QSize(300, 200)}) {
      page.window->resize(size);
      // Without this wait the check could pass on the old layout, before the new size has taken
      // effect.
      QTest::qWait(300);
      QTRY_VERIFY(isLastSeen());
    }
  }
};
QTEST_MAIN(FramesTest)
#include "frames_test.moc"

#include "list_editor.h"
#include "app_state.h"
#include "test_window.h"

class ListEditorTest : public QObject {
  Q_OBJECT

  // The page of a list editor in use.
  struct Page : TestWindow {
    Page() {
      engine.rootContext()->setContextProperty("pages", &pages);
      engine.rootContext()->setContextProperty("asker", &dialogs);
      show(R"(PageStack { objectName: "stack"; anchors.fill: parent; requests: pages; initialItem: Item {} }
              DialogHost { dialogs: asker })");
      const auto check = [](const QString &text) { return text == "x" ? QStringLiteral("not x") : QString(); };
      const auto store = [this](const QStringList &items) { stored = items; };
      editList(pages, dialogs, {.title = "customDnsServers", .items = stored, .check = check, .store = store});
      QTRY_VERIFY(item("list-item-a"));
      QTRY_COMPARE(item("stack")->property("busy"), false);
    }
    ~Page() { window.reset(); }

    void click(const QString &button) {
      window->grabWindow();  // puts those that have just appeared in their places
      TestWindow::click(button);
    }
    void select(const QString &value) {
      const QQuickItem *row = item("list-item-" + value);
      QTest::mouseClick(window.get(), Qt::LeftButton, {},
                        row->mapToScene({row->width() - 40, row->height() / 2}).toPoint());
    }
    void enter(const QString &value) {
      QTRY_VERIFY(item("dialog-text") && item("dialog-text")->hasActiveFocus());
      press(Qt::Key_A, Qt::ControlModifier);
      type(value);
      press(Qt::Key_Return);
    }
    // Joined.
    QString list() const { return stored.join(' '); }

    ViewRequests pages;
    AppState state;
    Dialogs dialogs{state};
    QStringList stored{"a", "b", "c"};
  };

 private slots:
  void itsTitleFollowsTheLanguage() {
    Page page;
    const auto title = [&] {
      return page.item("stack")->property("currentItem").value<QQuickItem *>()->property("title");
    };
    page.texts.setLanguage("en");
    page.engine.retranslate();
    QCOMPARE(title(), "Custom DNS servers");
    page.texts.setLanguage("ru");
    page.engine.retranslate();
    QCOMPARE(title(), "Свои серверы DNS");
  }

  void storesEachChange() {
    Page page;
    page.click("list-add");
    page.enter(" d ");
    QTRY_VERIFY(page.item("list-item-d"));
    QCOMPARE(page.list(), "a b c d");
    page.click("list-item-b");
    page.enter("e");
    QTRY_VERIFY(page.item("list-item-e"));
    QCOMPARE(page.list(), "a e c d");
  }

  void refusesAValue_data() {
    QTest::addColumn<QString>("value");
    QTest::newRow("there already") << "a";
    QTest::newRow("there already without the space") << "a ";
    QTest::newRow("refused by the opener") << "x";
  }
  void refusesAValue() {
    QFETCH(QString, value);
    Page page;
    page.click("list-item-b");
    page.enter(value);
    QTRY_VERIFY(!page.item("dialog-text")->property("error").toString().isEmpty());

    // Its own value stays allowed.
    page.enter("b");
    QTRY_VERIFY(!page.item("dialog-text"));
    QCOMPARE(page.list(), "a b c");
  }

  void deletesWhatIsSelected() {
    Page page;
    page.select("a");
    // Now rows are selected instead of edited.
    page.click("list-item-c");
    page.click("list-delete");

    page.select("b");
    QVERIFY(page.item("list-delete")->isVisible());
    // At first this only ends the selection.
    QMetaObject::invokeMethod(page.item("stack"), "back");
    QVERIFY(!page.item("list-delete")->isVisible());
    QCOMPARE(page.list(), "b");
  }

  void selectsAllOrNone() {
    Page page;
    page.select("b");
    page.click("list-select-all");
    page.click("list-select-all");
    QVERIFY(!page.item("list-delete")->isVisible());
    page.select("b");
    page.click("list-select-all");
    page.click("list-delete");
    QCOMPARE(page.list(), "");
  }

  void movesARowByItsHandle() {
    Page page;
    const QQuickItem *row = page.item("list-item-a");
    const QPoint handle = row->mapToScene({26, row->height() / 2}).toPoint();
    const int way = qRound(2 * row->height());
    QTest::mousePress(page.window.get(), Qt::LeftButton, {}, handle);
    for (int moved = 0; moved <= way; moved += 6) QTest::mouseMove(page.window.get(), handle + QPoint(0, moved));
    QTest::mouseRelease(page.window.get(), Qt::LeftButton, {}, handle + QPoint(0, way));
    // Only now the list has changed.
    QTRY_VERIFY(page.item("list-reset")->isVisible());
    QCOMPARE(page.list(), "b c a");
  }

  // Whatever order the view has made them in.
  void theTabKeyGoesFromRowToRow() {
    Page page;
    const auto pass = [&](Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
      page.press(key, modifiers);
      QTest::qWait(50);
      return page.window->activeFocusItem()->objectName();
    };
    page.item("list-add")->forceActiveFocus();
    QCOMPARE(pass(Qt::Key_Tab), "list-item-a");
    pass(Qt::Key_Tab);
    pass(Qt::Key_Tab);  // its handle
    pass(Qt::Key_Down);
    QCOMPARE(page.list(), "b a c");
    QCOMPARE(pass(Qt::Key_Tab), "list-item-c");
    pass(Qt::Key_Backtab);
    pass(Qt::Key_Backtab);
    QCOMPARE(pass(Qt::Key_Backtab), "list-item-a");
    page.item("list-add")->forceActiveFocus();
    QCOMPARE(pass(Qt::Key_Tab), "list-item-b");
  }

  void goesBackToTheFirstList() {
    Page page;
    page.select("a");
    page.click("list-delete");
    page.click("list-reset");
    page.click("dialog-confirm");
    QTRY_VERIFY(!page.item("list-reset")->isVisible());
    QCOMPARE(page.list(), "a b c");
  }
};
QTEST_MAIN(ListEditorTest)
#include "list_editor_test.moc"

/*
 * Drives text fields, their menus, suggestions and forms through a real window, with keys, mouse,
 * clipboard and input method events. Each test loads a small piece of QML, finds the items by
 * their object names and compares their properties afterwards. What follows a layout, a menu or an
 * animation is awaited, while the effect of typing is expected at once. The clipboard is shared by
 * the whole process, so the tests that paste fill it first.
 */
#include <QClipboard>
#include <QGuiApplication>

#include "test_window.h"

// What is typed into.
class FieldsTest : public QObject {
  Q_OBJECT

 private slots:
  void standOnOneLine() {
    TestWindow page;
    page.show(R"(RowLayout { anchors.fill: parent
      AppTextField { objectName: "a"; Layout.alignment: Qt.AlignBaseline; label: "Address"; text: "1" }
      AppTextField { objectName: "b"; Layout.alignment: Qt.AlignBaseline; error: "wrong"; text: "1" }
      DropDown { objectName: "c"; Layout.alignment: Qt.AlignBaseline; label: "Kind"; value: 1; options: [{ value: 1, text: "1" }] }
      TonalButton { objectName: "d"; Layout.alignment: Qt.AlignBaseline; text: "Add" } })");
    // The baseline offset counts from the top of the item, so its y is added. Rounding keeps
    // fractions of a pixel in the layout from failing the comparison.
    const auto line = [&](const char *name) {
      return qRound(page.item(name)->y() + page.item(name)->baselineOffset());
    };
    for (const char *name : {"b", "c", "d"}) QTRY_COMPARE(line(name), line("a"));
  }

  void theTabKeyMarksTheText() {
    TestWindow page;
    page.show(
        R"(Column { AppTextField { objectName: "a"; focus: true } AppTextField { objectName: "b"; text: "old" } })");
    page.item("a")->forceActiveFocus();
    page.press(Qt::Key_Tab);
    // Tab has selected "old", so the typing replaces it. With mere focus the letters would be
    // added to the old text.
    page.type("new");
    QCOMPARE(page.item("b")->property("text"), "new");
  }

  void theKeysForFindLeadToTheSearchInFront() {
    TestWindow page;
    page.show(R"(TextButton { objectName: "beside"; text: "Open"; onClicked: dialog.open() }
                 SearchField { visible: false }
                 SearchField { objectName: "below"; y: 100 }
                 AppDialogFrame { id: dialog; SearchField { objectName: "in front" } })");
    // The focus starts on the button, so that it is the shortcut that moves it. The first search
    // field is invisible and has to be passed over.
    page.item("beside")->forceActiveFocus();
    page.press(Qt::Key_F, Qt::ControlModifier);
    QVERIFY(page.item("below")->hasActiveFocus());
    page.click("beside");
    // The field in the dialog must exist before the keys are pressed again, or the one below would
    // still be the one in front.
    QTRY_VERIFY(page.item("in front"));
    page.press(Qt::Key_F, Qt::ControlModifier);
    QVERIFY(page.item("in front")->hasActiveFocus());
  }

  void takesNothingThatIsTypedAtAButtonInIt() {
    TestWindow page;
    page.show(
        R"(AppTextField { objectName: "code"; text: "1234"; CountdownButton { objectName: "send"; text: "Send" } })");
    // The button is a child of the field, and Qt Quick hands keys that an item ignores to its
    // parent. Letters and Backspace must not change the code on that way.
    page.item("send")->forceActiveFocus();
    page.type("password");
    page.press(Qt::Key_Backspace);
    QCOMPARE(page.item("code")->property("text"), "1234");
  }

  void dropsWhatNobodySeesInPastedText() {
    QGuiApplication::clipboard()->setText(u"\u200b secret\u202c\r\n"_qs);
    TestWindow page;
    page.show("Item { property string wanted: 'x'; PasswordField { objectName: 'text'; text: parent.wanted } }");
    QQuickItem *field = page.item("text");
    QMetaObject::invokeMethod(field, "paste");
    // The zero-width space, the direction mark and the line break are gone, but the visible space
    // before the word stays.
    QCOMPARE(field->property("text"), "x secret");
    // Pasting must not cut the binding of the text: a new value from outside still arrives.
    field->parentItem()->setProperty("wanted", "filled in");
    QCOMPARE(field->property("text"), "filled in");
  }

  void showsAPasswordOnlyToWhoTypesIt() {
    TestWindow page;
    page.show(
        "Column { PasswordField { objectName: 'password'; obscured: false } AppTextField { objectName: 'next' } }");
    const auto shown = [&] { return page.item("password")->property("displayText"); };
    page.click("password");
    page.type("old");
    QCOMPARE(shown(), "old");
    page.click("next");
    // Leaving the field does not hide what was typed there. A value set by the program is masked
    // even though obscured is false, one dot for each letter of "new".
    QCOMPARE(shown(), "old");
    page.item("password")->setProperty("text", "new");
    QCOMPARE(shown(), "•••");
  }

  void takesAnAddressInTheWideLettersOfAnInputMethod() {
    TestWindow page;
    page.show(R"(Column {
      AppTextField { objectName: "mail"; inputMethodHints: Qt.ImhEmailCharactersOnly }
      AppTextField { objectName: "name" }
      AppTextArea { objectName: "port"; digitsOnly: true; inputMethodHints: Qt.ImhDigitsOnly; text: "１8a０" }
      AppTextArea { objectName: "address"; inputMethodHints: Qt.ImhUrlCharactersOnly; text: "\u200ba。b\ufeff" } })");
    for (const char *name : {"mail", "name"}) {
      page.click(name);
      for (const char *typed : {"李4２＠a。", "ｂ"}) {
        // A commit string takes the way of an input method, which key events would not. Mail gets
        // plain digits, @ and a full stop from the wide ones but keeps the Chinese character; the
        // field without hints keeps all as typed.
        QInputMethodEvent event;
        event.setCommitString(typed);
        QCoreApplication::sendEvent(page.item(name), &event);
      }
    }
    QCOMPARE(page.textOf("mail"), "李42@a.b");
    QCOMPARE(page.textOf("name"), "李4２＠a。ｂ");
    // These two texts were set in the QML and not typed, so the cleaning covers initial values
    // too: a wide 1 and 0 become plain digits, and the letter between them is dropped.
    QCOMPARE(page.textOf("port"), "180");
    QCOMPARE(page.textOf("address"), "a.b");
  }

  void hasAMenu_data() {
    QTest::addColumn<QString>("field");
    QTest::addColumn<QStringList>("entries");
    QTest::newRow("field") << "AppTextField { objectName: 'text'; text: 'secret' }"
                           << QStringList({"cut", "copy", "paste", "selectAll"});
    // A password offers neither cut nor copy, even with all of it selected.
    QTest::newRow("password") << "PasswordField { objectName: 'text'; text: 'secret' }"
                              << QStringList({"paste", "selectAll"});
    QTest::newRow("text that only can be read")
        << "SelectableText { objectName: 'text'; text: 'secret' }" << QStringList({"copy", "selectAll"});
  }
  void hasAMenu() {
    QFETCH(QString, field);
    // Text on the clipboard and a full selection give paste, cut and copy something to work on, so
    // an entry that is missing is missing because of the kind of field.
    QGuiApplication::clipboard()->setText("pasted");
    TestWindow page;
    page.show("Item { anchors.fill: parent; " + field.toUtf8() + "}");
    QQuickItem *text = page.item("text");
    QMetaObject::invokeMethod(text, "selectAll");
    QTest::mouseClick(page.window.get(), Qt::RightButton, {}, {30, 10});
    QTRY_VERIFY(page.item("text-selectAll"));
    QStringList entries;
    // An entry that does not exist, is hidden or is disabled counts as not offered. The fixed
    // order of the names makes the list comparable.
    for (const char *name : {"cut", "copy", "paste", "selectAll"})
      if (const QQuickItem *entry = page.item(QString("text-") + name);
          entry && entry->isVisible() && entry->isEnabled())
        entries += name;
    QTEST(entries, "entries");
  }

  void suggestsWhatFits() {
    TestWindow page;
    page.show(R"(AppTextField { objectName: "target"; suggestions: ["DIRECT", "REJECT", "Japan 02"] })");
    page.click("target");
    // Small letters find "Japan 02", and the arrow key moves into the suggestions before Return
    // takes one.
    page.type("ja");
    page.press(Qt::Key_Down);
    page.press(Qt::Key_Return);
    QCOMPARE(page.item("target")->property("text"), "Japan 02");
  }

  void suggestionsLeaveTheNextStepInReach() {
    TestWindow page;
    page.show(R"(Column { y: 300
                   AppTextField { objectName: "target"; suggestions: ["DIRECT", "REJECT", "Japan 02"] }
                   TextButton { objectName: "next"; text: "Next"; onClicked: text = "pressed" } })");
    page.click("target");
    // "re" fits both DIRECT and REJECT, so suggestions are open when the button is clicked. One
    // click must reach the button and leave the typed text alone.
    page.type("re");
    page.click("next");
    QCOMPARE(page.textOf("next"), "pressed");
    QCOMPARE(page.textOf("target"), "re");
  }

  void aFormTellsFromTheFirstCheckOn() {
    TestWindow page;
    page.show(R"(Column {
      Form { id: form; fields: [mail, name] }
      AppTextField { id: mail; objectName: "mail"; error: text ? "" : "empty" }
      AppTextField { id: name; objectName: "name"; error: text ? "" : "empty" }
      FilledButton { objectName: "send"; text: "Send"; onClicked: sent = form.check()
                     property bool sent: false } })");
    const auto shown = [&](const char *name) { return page.item(name)->property("shownError").toString(); };
    // The error is "empty" from the start, but it is not shown before the first check.
    QCOMPARE(shown("mail"), "");

    page.click("send");
    QCOMPARE(shown("name"), "empty");
    // The check moves the focus to the first wrong field in the order of the form, so the letter
    // typed next lands in mail and clears its error.
    QVERIFY(page.item("mail")->hasActiveFocus());
    page.type("a");
    QCOMPARE(shown("mail"), "");

    page.click("name");
    page.type("b");
    page.click("send");
    QVERIFY(page.item("send")->property("sent").toBool());
  }

  void aFormShowsWhatIsWrongAtTheEdgeOfItsPage() {
    TestWindow page({400, 200});
    page.show(R"(ScrollArea { anchors.fill: parent; contentHeight: 400
      Form { id: form; fields: [port] }
      FilledButton { objectName: "save"; text: "Save"; onClicked: form.check() }
      AppTextField { id: port; objectName: "port"; y: 150; error: "taken" } })");
    const QQuickItem *port = page.item("port");
    const auto bottom = [&] { return port->mapToScene({0, port->height()}).y(); };
    page.click("port");
    QVERIFY(bottom() <= 200);
    page.click("save");
    // Directly after the press the lower edge of the field is still beyond the window height of
    // 200. The check then scrolls it into view over time, so the last line waits.
    QVERIFY(bottom() > 200);
    QTRY_VERIFY(bottom() <= 200);
  }
};
QTEST_MAIN(FieldsTest)
#include "fields_test.moc"

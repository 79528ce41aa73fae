/*
 * Asks questions through Dialogs, lets a DialogHost show them in a window and plays the user with
 * keys and clicks. A question is a coroutine: the test starts it, keeps its result, acts on the
 * window and then joins the result. A yes or no question can end in true, in false or, when it is
 * dismissed or taken away, in no answer at all. Some tests declare their dialogs in QML instead,
 * to follow the focus between the page and the dialog.
 */
#include "dialogs.h"

#include <QStyleHints>

#include "../foundation/result_of.h"
#include "app_state.h"
#include "speech.h"
#include "test_window.h"
#include "web_links.h"

class DialogsTest : public QObject {
  Q_OBJECT

  struct Page : TestWindow {
    // The context property has to be set before show(), because the QML reads asker while it
    // loads. The members are already built when this body runs.
    explicit Page(QSize size = {1280, 860}) : TestWindow(size) {
      engine.rootContext()->setContextProperty("asker", &dialogs);
      show("DialogHost { dialogs: asker }");
    }

    // Declared before dialogs, which keeps working with it: members are built in this order and
    // destroyed in reverse.
    AppState state;
    Dialogs dialogs{state};
  };

  // Notes the address instead of opening it and reports success. The address is taken by value so
  // that the coroutine owns its copy, while seen has to outlive the task.
  static QCoro::Task<bool> take(QString &seen, QString address) {
    seen = address;
    co_return true;
  }

  // Lets a dialog run while the test uses it, then gives its answer.
  template <class T>
  class Asked {
   public:
    // The task is stored first, then the wait begins for a confirm button or a first option, so a
    // dialog with other button names can't be used here. A failing QTRY_VERIFY returns from the
    // function around it, which is just the lambda: the failure is recorded and the test goes on.
    Asked(Page &page, QCoro::Task<T> task) : m_result(std::move(task)) {
      [&] { QTRY_VERIFY(page.item("dialog-confirm") || page.item("dialog-option-0")); }();
    }
    bool isAnswered() const { return m_result.isReady(); }
    // The input that closes the dialog has to come before this call.
    T answer() { return resultOf(m_result.join()); }

   private:
    SharedResult<T> m_result;
  };

 private slots:
  // The answer is written as a number to fit one column: 1 for yes, 0 for no, -1 for none. An
  // empty button means that the keys alone decide.
  void confirms_data() {
    QTest::addColumn<QString>("button");
    QTest::addColumn<QList<Qt::Key>>("keys");
    QTest::addColumn<int>("answer");
    using Keys = QList<Qt::Key>;
    QTest::newRow("confirm") << "dialog-confirm" << Keys() << 1;
    QTest::newRow("cancel") << "dialog-cancel" << Keys() << 0;
    QTest::newRow("Enter") << "" << Keys{Qt::Key_Return} << 1;
    // Return alone confirms, so the Tab has to move the focus to Cancel first.
    QTest::newRow("Enter on Cancel") << "" << Keys{Qt::Key_Tab, Qt::Key_Return} << 0;
    QTest::newRow("Escape") << "" << Keys{Qt::Key_Escape} << -1;
  }
  void confirms() {
    QFETCH(QString, button);
    QFETCH(QList<Qt::Key>, keys);
    Page page;
    Asked asked(page, page.dialogs.confirm({.text = "Really?"}));

    for (const Qt::Key key : keys) page.press(key);
    if (!button.isEmpty()) page.click(button);

    const auto answer = asked.answer();
    QTEST(answer ? int(*answer) : -1, "answer");
  }

  void aMessageThatMustBeSeenStays() {
    Page page;
    // The last argument, false, is what keeps Escape and a click beside the dialog from closing
    // it.
    Asked asked(page, page.dialogs.tell("Read this", {}, false));

    page.press(Qt::Key_Escape);
    QTest::mouseClick(page.window.get(), Qt::LeftButton, {}, {5, 5});
    // Nothing is expected to happen, so there is nothing to wait for: the pause gives an unwanted
    // answer time to arrive.
    QTest::qWait(200);
    QVERIFY(!asked.isAnswered());
    // The cancel button exists even here and is only hidden, so its visibility is checked and not
    // its absence.
    QVERIFY(!page.item("dialog-cancel")->isVisible());

    page.click("dialog-confirm");
    asked.answer();
  }

  void aLongMessageLeavesItsButtonsInTheSmallestWindow() {
    Page page({380, 400});
    // 13 characters repeated 200 times make 2600, far more than a window of 380 by 400 can show.
    Asked asked(page, page.dialogs.confirm({.text = QString("A long text. ").repeated(200)}));
    QTest::qWait(200);

    const QQuickItem *button = page.item("dialog-confirm");
    // The whole button has to lie in the window, in scene coordinates, not just a corner of it.
    QVERIFY(QRectF(0, 0, 380, 400).contains(button->mapRectToScene(button->boundingRect())));
    page.click("dialog-confirm");
    QCOMPARE(asked.answer(), true);
  }

  void someTextIsSeenInTheSmallestWindow() {
    // Everything that takes room from the message comes together: a small window, enlarged text, a
    // long title and long button labels.
    Page page({380, 400});
    page.texts.setLanguage("ru");
    ThemeColors::of(page.engine).setProperty("textScale", 1.4);
    const QString words = QString("Подтвердите, пожалуйста. ").repeated(20);
    // The buttons have names of their own here, so Asked would wait in vain for dialog-confirm.
    // The result is held directly instead.
    const SharedResult<std::optional<bool>> answer(
        page.dialogs.confirm({.text = words,
                              .title = "Восстановить сетевые настройки компьютера",
                              .confirm = {"Восстановить сетевые настройки", "restore"},
                              .cancel = {"Оставить всё как есть сейчас", "leave"},
                              .icon = "logout",
                              .name = "question"}));
    QTRY_VERIFY(page.item("dialog-body"));
    QTest::qWait(400);
    QVERIFY(page.item("dialog-body")->height() >= 90);
    page.press(Qt::Key_Escape);
    QCOMPARE(resultOf(answer.join()), std::nullopt);
  }

  void asksForAText_data() {
    QTest::addColumn<QString>("value");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("button");
    QTest::addColumn<QString>("label");
    QTest::addColumn<QString>("answer");
    QTest::newRow("submit") << "17980"
                            << "8"
                            << "dialog-confirm"
                            << "Cancel"
                            << "8";
    // The letter is dropped and typing stops counting at five digits: 1a2345678 becomes 12345.
    QTest::newRow("only digits, at most 5") << "17980"
                                            << "1a2345678"
                                            << "dialog-confirm"
                                            << "Cancel"
                                            << "12345";
    // The value 99 differs from the default 17980, so the second button offers Reset and answers
    // with the default. Where both are equal, it is a plain Cancel without an answer.
    QTest::newRow("default again") << "99"
                                   << "8"
                                   << "dialog-cancel"
                                   << "Reset"
                                   << "17980";
    QTest::newRow("nothing") << "17980"
                             << "8"
                             << "dialog-cancel"
                             << "Cancel" << QString();
  }
  void asksForAText() {
    QFETCH(QString, value);
    QFETCH(QString, typed);
    QFETCH(QString, button);
    Page page;
    const TextQuestion question{
        .title = "Port", .value = value, .defaultValue = "17980", .maximumLength = 5, .digitsOnly = true};
    Asked asked(page, page.dialogs.askText(question));
    QVERIFY(page.item("dialog-text")->hasActiveFocus());

    // Selects the old value, so that what is typed replaces it instead of being added to it.
    page.press(Qt::Key_A, Qt::ControlModifier);
    page.type(typed);
    // Read after typing on purpose: the field holds 8 in both the "submit" and the "default again"
    // row, yet the labels differ. The value the question came with decides, not the text in the
    // field.
    QTEST(page.textOf("dialog-cancel"), "label");
    page.click(button);

    // No answer becomes an empty string, which is what the "nothing" row expects.
    QTEST(asked.answer().value_or(QString()), "answer");
  }

  void aWrongTextKeepsTheDialogOpen() {
    Page page;
    // The check returns the error to show, and an empty string lets the text pass.
    const TextQuestion question{.title = "Port", .value = "1", .check = [](const QString &text) {
                                  return text == "1" ? QString("too low") : QString();
                                }};
    Asked asked(page, page.dialogs.askText(question));
    QTRY_VERIFY(page.item("dialog-text")->hasActiveFocus());

    page.click("dialog-confirm");
    QCOMPARE(page.item("dialog-text")->property("error"), "too low");
    // The spy starts after the first refusal, so it hears only the second one: the same error has
    // to be spoken again although the shown text hasn't changed. value(0) gives an empty value if
    // nothing was said, so the comparison fails without reading past the end.
    QSignalSpy said(&Speech::of(page.engine), &Speech::say);
    page.press(Qt::Key_Return);
    QCOMPARE(said.value(0).value(0), "too low");
    // Moves the cursor behind the 1, so the 0 makes it 10. The edit alone clears the error, before
    // the text is submitted again.
    page.press(Qt::Key_End);
    page.type("0");
    QCOMPARE(page.item("dialog-text")->property("error"), "");
    page.press(Qt::Key_Return);

    QCOMPARE(asked.answer(), "10");
  }

  void anEntryCantBeEmpty() {
    Page page;
    const EntryQuestion question{.title = "Add", .label = "Value"};
    Asked asked(page, page.dialogs.askEntry(question));
    page.click("dialog-confirm");
    // The error is built from the question's label, and the dialog stays open until Escape ends it
    // without an answer.
    QCOMPARE(page.item("dialog-text")->property("error"), "Value cannot be empty");
    page.press(Qt::Key_Escape);
    QCOMPARE(asked.answer(), std::nullopt);
  }

  void picksAnOptionByKeyboard() {
    Page page;
    const QStringList options{"gVisor", "System", "Mixed"};
    // Options count from 0, so the focus starts on System. One step down leads to Mixed, and the
    // answer is its index, 2.
    Asked asked(page, page.dialogs.pick("Stack", options, 1));
    QTRY_VERIFY(page.item("dialog-option-1")->hasActiveFocus());

    page.press(Qt::Key_Down);
    page.press(Qt::Key_Space);

    QCOMPARE(asked.answer(), 2);
  }

  void aDialogOpensAboveAnotherAndCanBeTakenAway() {
    Page page;
    const auto below = page.dialogs.open("Tarsil/Widgets/ConfirmationDialog.qml", {{"message", "below"}});
    Asked above(page, page.dialogs.confirm({.text = "above"}));
    // The lower dialog has a dialog-confirm too, which may have ended the wait in Asked already.
    // The pause lets the upper one come up before Escape is pressed.
    QTest::qWait(200);
    page.press(Qt::Key_Escape);
    QCOMPARE(above.answer(), std::nullopt);
    // Escape reaches only the topmost dialog, so the request below is still alive.
    QVERIFY(below);

    // The answer is requested before the withdrawal, while the request surely exists. A withdrawn
    // dialog answers with an invalid QVariant, and the pointer turns null some time later.
    const SharedResult<QVariant> answer(below->answered());
    below->withdraw();

    QVERIFY(!resultOf(answer.join()).isValid());
    QTRY_VERIFY(!below);
  }

  void theKeyboardStaysInTheDialogAndThenGoesBack() {
    TestWindow page;
    page.show(R"(Row {
                   TextButton { objectName: "opener"; text: "Open"; onClicked: dialog.open() }
                   TextButton { objectName: "other"; text: "Other" } }
                 ConfirmationDialog { id: dialog; message: "Really?" })");
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Space);
    QTRY_VERIFY(page.item("dialog-confirm") && page.item("dialog-confirm")->hasActiveFocus());
    // Six Tabs are more than the dialog has buttons, so the focus has to go round inside it
    // without reaching the page behind.
    for (int i = 0; i < 6; ++i) {
      page.press(Qt::Key_Tab);
      QVERIFY(!page.item("opener")->hasActiveFocus() && !page.item("other")->hasActiveFocus());
    }

    page.press(Qt::Key_Escape);
    QTRY_VERIFY(page.item("opener")->hasActiveFocus());
  }

  void twoQuickPressesOpenAQuestionAndDontAnswerIt() {
    TestWindow page;
    page.show(R"(TextButton { objectName: "opener"; text: "Open"; onClicked: dialog.open() }
                 ConfirmationDialog { id: dialog; message: "Really?" })");
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Return);
    QTRY_VERIFY(page.item("dialog-confirm") && page.item("dialog-confirm")->hasActiveFocus());
    // This Return follows the one that opened the dialog too quickly to count as an answer,
    // although the confirm button already has the focus.
    page.press(Qt::Key_Return);
    QVERIFY(page.item("dialog-confirm")->hasActiveFocus());

    // The limit is the platform's double click interval, and one millisecond more puts the next
    // press beyond it.
    QTest::qWait(QGuiApplication::styleHints()->mouseDoubleClickInterval() + 1);
    page.press(Qt::Key_Return);
    QTRY_VERIFY(page.item("opener")->hasActiveFocus());
  }

  void aLongMessageIsReadByKeysFromItsButton() {
    TestWindow page({380, 400});
    page.show(R"(TextButton { text: "Open"; onClicked: dialog.open() }
                 ConfirmationDialog { id: dialog; message: "A long text. ".repeat(200) })");
    page.press(Qt::Key_Tab);
    page.press(Qt::Key_Return);
    QTRY_VERIFY(page.item("dialog-confirm") && page.item("dialog-confirm")->hasActiveFocus());
    // Waits until the text is laid out and found longer than its view, since otherwise there would
    // be nothing to scroll.
    QTRY_COMPARE(page.item("dialog-body")->property("atYEnd"), false);
    page.press(Qt::Key_Down);
    // The focus is still on the button, yet Down moves the text, by 60 pixels from the top.
    QTRY_COMPARE(page.item("dialog-body")->property("contentY"), 60);
  }

  void whoTypesDoesntPressWhatComesUnasked() {
    Page page;
    page.show("AppTextField { focus: true } DialogHost { dialogs: asker }");
    page.type("a");
    const SharedResult<std::optional<bool>> answer(page.dialogs.confirm({.text = "Really?"}));
    // The focus goes to the message and not to a button, so a Space meant for the text field
    // presses nothing.
    QTRY_VERIFY(page.item("dialog-body") && page.item("dialog-body")->hasActiveFocus());
    page.press(Qt::Key_Space);
    QVERIFY(!answer.isReady());
  }

  void aDialogGoesWithTheOneWhoAsked() {
    AppState state;
    // Held by pointer so that it can be destroyed while the window and its question are still
    // there.
    auto dialogs = std::make_unique<Dialogs>(state);
    TestWindow page;
    page.engine.rootContext()->setContextProperty("asker", dialogs.get());
    page.show("DialogHost { dialogs: asker }");
    const SharedResult<std::optional<bool>> answer(dialogs->confirm({.text = "Really?"}));
    QTRY_VERIFY(page.item("dialog-confirm"));

    dialogs.reset();

    // The waiting coroutine has to end with no answer instead of hanging, and the dialog leaves
    // the window.
    QCOMPARE(resultOf(answer.join()), std::nullopt);
    QTRY_VERIFY(!page.item("dialog-confirm"));
  }

  void aQuestionThatWeighsMoreHasItsOwnNames() {
    Page page;
    // Each button takes a label and an object name, and name is given to the dialog itself.
    // Without them a test finds dialog-confirm and dialog-cancel.
    const SharedResult<std::optional<bool>> answer(page.dialogs.confirm({.text = "Sign out?",
                                                                         .title = "Account",
                                                                         .confirm = {"Sign out", "leave"},
                                                                         .cancel = {"Stay", "stay"},
                                                                         .icon = "logout",
                                                                         .accent = "error",
                                                                         .name = "leaving"}));
    QTRY_COMPARE(page.textOf("stay"), "Stay");
    QCOMPARE(page.textOf("leave"), "Sign out");
    QVERIFY(page.item("leaving"));
    page.click("stay");
    QCOMPARE(resultOf(answer.join()), false);
  }

  void tellsWhetherAnythingStandsAboveThePage() {
    TestWindow page({800, 600});
    AppState state;
    Dialogs dialogs{state};
    page.engine.rootContext()->setContextProperty("asker", &dialogs);
    page.show(R"(DialogHost { dialogs: asker }
                 Item { HoverHint { wanted: true; text: "Only a hint" } }
                 BottomSheet { id: sheet }
                 AnchoredPopup { id: panel; opener: row }
                 Row { id: row
                   TextButton { objectName: "opener"; text: "Open"; onClicked: sheet.open() }
                   TextButton { objectName: "panel-opener"; text: "Open"; onClicked: panel.open() } })");
    // The hint is wanted from the start, and it must not count as something open.
    QVERIFY(!dialogs.isOpen());
    page.click("opener");
    QVERIFY(dialogs.isOpen());
    const auto above = dialogs.open("Tarsil/Widgets/ConfirmationDialog.qml", {{"message", "above"}});
    page.press(Qt::Key_Escape);
    QTRY_VERIFY(!above);
    // The sheet was opened by QML alone and still counts, so closing the dialog above it doesn't
    // make the page free.
    QVERIFY(dialogs.isOpen());
    page.press(Qt::Key_Escape);
    QTRY_VERIFY(!dialogs.isOpen());

    page.click("panel-opener");
    QVERIFY(dialogs.isOpen());
    page.press(Qt::Key_Escape);
    QTRY_VERIFY(!dialogs.isOpen());
  }

  void asksForPatienceOnlyIfItTakesLonger() {
    Page page;
    // Dropping what pleaseWait() returns ends the wait, here before anything could be shown.
    page.dialogs.pleaseWait("over at once").reset();
    auto waiting = page.dialogs.pleaseWait("Please wait", "progress");
    QTest::qWait(100);
    // After 100 milliseconds the second wait must still be unseen. It appears only later, and goes
    // when its handle is reset.
    QVERIFY(!page.dialogs.isOpen());
    QTRY_VERIFY(page.item("progress"));
    waiting.reset();
    QTRY_VERIFY(!page.item("progress"));
  }

  void onlyWebAddressesLeadToTheBrowser_data() {
    QTest::addColumn<QString>("address");
    QTest::addColumn<QString>("opened");
    // The scheme and the host become lower case, while the query stays as written, with its %20.
    QTest::newRow("page") << "HTTPS://Tarsil.test/news?a=1&b=%20"
                          << "https://tarsil.test/news?a=1&b=%20";
    // Blanks at the ends are cut off and the one inside is encoded as %20.
    QTest::newRow("blanks") << " http://tarsil.test/a b\n"
                            << "http://tarsil.test/a%20b";
    // An empty second column means refusal. "https:" has the right scheme but names no host.
    for (const char *other : {"file:///etc/passwd", "mailto:a@tarsil.test", "-a", "https:", "javascript:alert(1)", ""})
      QTest::newRow(other) << other << "";
  }
  void onlyWebAddressesLeadToTheBrowser() {
    QFETCH(QString, address);
    QFETCH(QString, opened);
    Page page;
    QString seen;
    const WebLinks links(page.dialogs, [&](const QString &text) { return take(seen, text); });

    QCOMPARE(resultOf(links.open(address)), !opened.isEmpty());
    QCOMPARE(seen, opened);

    // Cleared so that the second way of opening can't pass with the address left by the first.
    seen.clear();
    const SharedResult<bool> answer(links.confirmAndOpen(address));
    // A refused address must not even raise the question, and its task ends in false by itself.
    // The check doesn't wait, so the dialog has to be open as soon as the call returns.
    QCOMPARE(page.dialogs.isOpen(), !opened.isEmpty());
    if (page.dialogs.isOpen()) page.click("dialog-confirm");
    QCOMPARE(resultOf(answer.join()), !opened.isEmpty());
    QCOMPARE(seen, opened);
  }

  void onlyWhatIsAboutTheProgramStaysAboveTheLoginPage() {
    Page page;
    page.state.sessionProvider.set(std::make_shared<const SignedInSession>());
    const QPointer<ViewRequest> aboutProgram = page.dialogs.open({.text = "Install it now?", .name = "update"});
    // Has to be said while the session lasts: when it ends, requests without this mark are taken
    // away and answered with nothing.
    aboutProgram->outlastSession();
    const SharedResult<std::optional<bool>> ofHis(page.dialogs.confirm({.text = "Delete the rule?", .name = "rule"}));
    QTRY_VERIFY(page.item("rule"));
    page.state.sessionProvider.set(nullptr);
    QCOMPARE(resultOf(ofHis.join()), std::nullopt);
    QTRY_VERIFY(!page.item("rule"));
    QVERIFY(page.item("update"));
    QVERIFY(aboutProgram);
  }

  void withoutAWindowThereIsNoAnswer() {
    AppState state;
    Dialogs dialogs{state};
    // No DialogHost was loaded, so the question has to end at once without an answer instead of
    // waiting for one.
    QCOMPARE(resultOf(dialogs.confirm({.text = "Does anybody hear me?"})), std::nullopt);
  }
};
QTEST_MAIN(DialogsTest)
#include "dialogs_test.moc"

#include "toast_host.h"

#include <QSignalSpy>

#include "test_window.h"

class ToastHostTest : public QObject {
  Q_OBJECT

  static QString shownBy(const ToastHost &toasts) { return toasts.current().toMap().value("message").toString(); }
  static QString idOf(const ToastHost &toasts) { return toasts.current().toMap().value("id").toString(); }

 private slots:
  void showsOneAfterAnother() {
    ToastHost toasts;
    toasts.show("");
    QCOMPARE(shownBy(toasts), "");
    toasts.show("first");
    toasts.show("second");
    QCOMPARE(shownBy(toasts), "first");
    QTest::qWait(2000);
    QCOMPARE(shownBy(toasts), "first");
    QTRY_COMPARE_WITH_TIMEOUT(shownBy(toasts), "second", 2000);

    toasts.dismissByUser(idOf(toasts));
    QCOMPARE(shownBy(toasts), "");
  }

  void aLineReplacesWhatIsShown() {
    ToastHost toasts;
    toasts.show("first");
    toasts.show("second");
    toasts.showNow("urgent");
    QCOMPARE(shownBy(toasts), "urgent");
    toasts.showNow("more urgent");
    QCOMPARE(shownBy(toasts), "more urgent");
    toasts.dismissByUser(idOf(toasts));
    QCOMPARE(shownBy(toasts), "second");
  }

  void theButtonWorksAboveADialog() {
    ToastHost toasts;
    TestWindow page;
    page.engine.rootContext()->setContextProperty("host", &toasts);
    page.show(R"(ToastLayer { toasts: host; topOffset: 56 }
                 ConfirmationDialog { message: "Really?"; visible: true })");
    int pressed = 0;
    toasts.show("Saved", "Undo", [&] {
      ++pressed;
      toasts.show("Undone");
    });

    QTest::qWait(400);
    const QQuickItem *button = page.item("toast-action");
    QVERIFY(button->mapToScene({0, 0}).y() > 56);
    page.click("toast-action");

    QCOMPARE(pressed, 1);
    QCOMPARE(shownBy(toasts), "Undone");
    QVERIFY(page.item("dialog-confirm"));
  }
};
QTEST_MAIN(ToastHostTest)
#include "toast_host_test.moc"

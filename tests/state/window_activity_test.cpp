#include "window_activity.h"

#include <QTest>

#include "foreground_action_queue.h"
#include "render_pause_controller.h"

class WindowActivityTest : public QObject {
  Q_OBJECT
 private slots:
  void followsTheWindow() {
    WindowActivity activity;
    QWindow window, dialog, other;
    dialog.setTransientParent(&window);
    activity.follow(&window);
    QVERIFY(!activity.shownProvider.read());

    window.show();
    window.requestActivate();
    QTRY_VERIFY(activity.activeProvider.read());

    dialog.show();
    dialog.requestActivate();
    QTRY_COMPARE(qGuiApp->focusWindow(), &dialog);
    QVERIFY(activity.activeProvider.read());

    other.show();
    other.requestActivate();
    QTRY_VERIFY(!activity.activeProvider.read());
    QVERIFY(activity.shownProvider.read());

    window.requestActivate();
    QTRY_VERIFY(activity.activeProvider.read());
    window.showMinimized();
    QTRY_VERIFY(!activity.shownProvider.read());
    window.showNormal();
    QTRY_VERIFY(activity.shownProvider.read());
    window.hide();
    QVERIFY(!activity.shownProvider.read());
  }

  void animationsPauseFiveSecondsAfterTheWindowWent() {
    WindowActivity activity;
    RenderPauseController pause(activity);
    activity.visibleProvider.set(true);
    activity.visibleProvider.set(false);
    QTest::qWait(4000);
    activity.minimisedProvider.set(true);  // is no reason to wait longer
    QVERIFY(!pause.pausedProvider.read());
    QTRY_VERIFY_WITH_TIMEOUT(pause.pausedProvider.read(), 1500);
    pause.nudge();
    QVERIFY(!pause.pausedProvider.read());
  }

  void waitingWorkRunsWhenTheQueueOpens() {
    ForegroundActionQueue queue;
    QStringList ran;
    const auto note = [&](const QString &text) { return [&ran, text] { ran.append(text); }; };
    connect(&queue, &ForegroundActionQueue::changed, this, [&] { ran.append(queue.isOpen() ? "open" : "closed"); });
    QObject first, second;
    auto gone = std::make_unique<QObject>();

    queue.setWindowActive(false);
    queue.enqueue(&first, note("replaced"));
    queue.enqueue(&second, [] { throw std::runtime_error("no luck"); });
    queue.enqueue(gone.get(), note("owner gone"));
    queue.enqueue(this, note("last"));
    queue.enqueue(&first, note("first"));
    gone.reset();
    queue.setSuspended(true);
    queue.setWindowActive(true);
    QCOMPARE(ran, QStringList("closed"));
    queue.setSuspended(false);

    QCOMPARE(ran, (QStringList{"closed", "first", "last", "open"}));
    QCOMPARE(queue.closeCount(), 1);
    queue.setNetworkAvailable(true);  // perhaps another one
    QCOMPARE(ran.size(), 5);
  }
};
QTEST_MAIN(WindowActivityTest)
#include "window_activity_test.moc"

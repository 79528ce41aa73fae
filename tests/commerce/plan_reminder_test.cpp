/*
 * Checks when a customer is reminded of little traffic or a near end, how the remaining gigabytes
 * are written, and how long the reminder dialog stays. The two plain functions are tested with
 * fixed values. The other tests sign a customer in at a sandbox backend and count the dialogs that
 * are requested and withdrawn. Window state, open dialogs, the clock and the program's home are
 * set by hand, so each condition can be changed alone.
 */
#include "plan_reminder.h"

#include <QTest>

#include "message_catalog.h"
#include "plans_program.h"
#include "subscription_snapshot_state.h"

using std::chrono::days;

class PlanReminderTest : public QObject {
  Q_OBJECT

  static constexpr qint64 gigabyte = 1 << 30;
  static constexpr qint64 day = 24 * 60 * 60;

  SandboxBackend m_backend;
  MessageCatalog m_texts{"en"};

  // Who is signed in, and looks at the window.
  struct Customer : BackendClient {
    // Two customers that are given the same home share what the program has stored, as after a
    // restart. Without the argument each one begins with a home of its own.
    explicit Customer(const SandboxBackend &backend,
                      std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
        : BackendClient(backend.deployment, disk) {
      QObject::connect(&dialogs, &Dialogs::requested, [this](ViewRequest *request) {
        ++reminders;
        lines = request->properties()["lines"].toStringList();
        shown = request;
        QObject::connect(request, &ViewRequest::withdrawn, [this] { ++withdrawn; });
      });
      // Comes after the connection above, so that a reminder set off by the window is counted.
      look(true);
    }
    void look(bool looks) {
      window.visibleProvider.set(looks);
      window.focusedProvider.set(looks);
    }
    void signIn(const QString &email) {
      SignedInSession session = openSession(backend, email);
      session.subscription.email = email;
      app.publishSession(session);
    }

    SubscriptionSummary summary{backend.api, backend.gateway};
    // The order of these members matters: the snapshots refer to the summary, and the reminder at
    // the end refers to the snapshots. They are destroyed in reverse, so nothing outlives what it
    // refers to.
    SubscriptionSnapshotState snapshots{summary, state, app};
    int reminders = 0, withdrawn = 0;
    QStringList lines;
    // Becomes null once the request is deleted, which is how a test sees that the dialog is gone.
    QPointer<ViewRequest> shown;
    std::chrono::hours later{};
    // The clock reads the offset at every call, so a test moves the time on by assigning it,
    // without a wait.
    PlanReminder reminder{services, snapshots, [this] { return std::chrono::system_clock::now() + later; }};
  };

  // Both accounts have two days left.
  void endSoon() const {
    const Json soon{{"expired_at", QDateTime::currentSecsSinceEpoch() + 2 * day}};
    m_backend.change({{"accounts", {{"classic@tarsil.test", soon}, {"secure@tarsil.test", soon}}}});
  }

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }

  void knowsWhenToRemind_data() {
    QTest::addColumn<AccountSubscription>("plan");
    QTest::addColumn<std::optional<SubscriptionReminderFlags>>("flags");
    using Flags = std::optional<SubscriptionReminderFlags>;
    // Builds a plan of 100 GB from what is left: 9 GB left means 91 GB downloaded. The days are
    // counted from second 0, so 2 becomes 172800, and 0 stands for a date that is not known.
    const auto row = [](const char *name, double left, int daysLeft, int daysToReset, const Flags &flags) {
      const qint64 total = 100 * gigabyte;
      const auto ahead = [](int count) { return count ? std::optional(count * day) : std::nullopt; };
      QTest::newRow(name) << AccountSubscription{.download = total - qint64(left * gigabyte),
                                                 .transferEnable = total,
                                                 .expiredAt = ahead(daysLeft),
                                                 .nextResetAt = ahead(daysToReset)}
                          << flags;
    };
    const Flags low{{.lowTraffic = true}}, soon{{.expiringSoon = true}};
    row("enough of both", 50, 30, 10, {});
    row("two days left", 50, 2, 0, soon);
    // The limit itself is excluded: exactly three days give no reminder, two days do.
    row("three days left", 50, 3, 0, {});
    row("new traffic in ten days", 9, 30, 10, low);
    // Low traffic is not worth a reminder if it is renewed soon. With 9 GB left, a reset in 10
    // days still reminds, one in 7 days doesn't.
    row("new traffic within a week", 9, 30, 7, {});
    // A reset on day 25 is of no use to a plan that ends on day 20, so it is treated like the next
    // row, which has none.
    row("new traffic after the end", 9, 20, 25, {});
    row("no new traffic", 9, 20, 0, {});
    row("without an end", 5, 0, 0, low);
    row("expired", 50, -1, 0, {});
    // With nothing left there is no reminder at all, even though the end is two days away.
    row("used up", 0, 2, 0, {});
  }
  void knowsWhenToRemind() {
    QFETCH(const AccountSubscription, plan);
    // The default moment is second 0, from which the rows count their days.
    QTEST(evaluateSubscriptionReminder(plan, Moment()), "flags");
  }

  // Digits are cut off, not rounded: 9.96 becomes 9.9 and 0.456 becomes 0.45. An amount too small
  // for two decimals is still told apart from zero.
  void neverTellsMoreThanThereIs() {
    QCOMPARE(remainingGigabytesText(9.96 * gigabyte), "9.9");
    QCOMPARE(remainingGigabytesText(0.456 * gigabyte), "0.45");
    QCOMPARE(remainingGigabytesText(0.004 * gigabyte), "<0.01");
    QCOMPARE(remainingGigabytesText(0), "0.00");
  }

  void comesAfterTheSignInAndWithTheWindow() {
    endSoon();
    Customer customer(m_backend);
    customer.signIn("classic@tarsil.test");
    QTRY_COMPARE(customer.reminders, 1);
    QCOMPARE(customer.lines[0], "Remaining traffic: 77.0 GB");
    QVERIFY(customer.lines[1].startsWith("Your plan expires on "));
    // As after each refresh of the account.
    customer.app.publishSession(*customer.state.sessionProvider.read());
    // Gives a wrong withdrawal time to happen. Publishing the same session again must leave the
    // open dialog alone.
    QTest::qWait(50);
    QCOMPARE(customer.withdrawn, 0);

    customer.look(false);
    QCOMPARE(customer.withdrawn, 1);
    customer.look(true);
    QTest::qWait(300);
    QCOMPARE(customer.reminders, 1);  // once a day

    customer.look(false);
    // 25 hours are more than a day and also reach another date, so the daily limit has passed. The
    // window is hidden meanwhile, so that nothing appears before the other dialog is open.
    customer.later = std::chrono::hours(25);
    customer.dialogs.setOpen(true);
    customer.look(true);
    QTest::qWait(100);
    QCOMPARE(customer.reminders, 1);
    // The reminder was held back, not dropped: it follows as soon as the other dialog has closed.
    customer.dialogs.setOpen(false);
    QTRY_COMPARE(customer.reminders, 2);
  }

  void leavesOnceThePlanIsRenewed() {
    endSoon();
    Customer customer(m_backend);
    customer.signIn("classic@tarsil.test");
    QTRY_COMPARE(customer.reminders, 1);
    AccountSubscription plan = *customer.state.accountSubscriptionProvider.read();
    // The end moves from 2 to 32 days ahead, so the reason for the reminder is gone and the open
    // dialog is withdrawn at once.
    plan.expiredAt = *plan.expiredAt + 30 * day;
    customer.app.publishSubscription(customer.state.sessionProvider.read(), plan);
    QCOMPARE(customer.withdrawn, 1);
  }

  void endsForWhoWantsNoMore() {
    endSoon();
    const auto disk = std::make_shared<const ProgramHome>();
    {
      Customer customer(m_backend, disk);
      customer.signIn("classic@tarsil.test");
      QTRY_COMPARE(customer.reminders, 1);
      customer.shown->answer(true);
      // Waits until the request is deleted, before the customer itself goes out of scope.
      QTRY_VERIFY(!customer.shown);
    }
    Customer customer(m_backend, disk);
    customer.signIn("classic@tarsil.test");
    QTest::qWait(300);
    QCOMPARE(customer.reminders, 0);
    // The refusal belongs to the account, not to the computer: the other account is still reminded
    // from the same home. Going back withdraws that reminder, and the first account gets none of
    // its own.
    customer.signIn("secure@tarsil.test");
    QTRY_COMPARE(customer.reminders, 1);
    customer.signIn("classic@tarsil.test");
    QCOMPARE(customer.withdrawn, 1);
  }
};
QTEST_GUILESS_MAIN(PlanReminderTest)
#include "plan_reminder_test.moc"

/*
 * Checks what the program derives from a plan's dates and traffic: when its display next changes,
 * which warnings and actions apply, and how the reset is counted down. The functions get the time
 * as an argument, so a fixed moment serves for the tests and cases are written as distances from
 * it. Many cases come in pairs on both sides of a limit, which pins down whether the limit itself
 * counts.
 */
#include "subscription_status.h"

#include <QTest>

#include "message_catalog.h"
#include "records/account.h"

using namespace std::chrono_literals;
using std::chrono::days;

static const Moment now(days(20000));

// Plans store whole seconds, so the moment is rounded down. No distance means that the plan has no
// such date.
static std::optional<qint64> secondsAt(std::optional<Moment::duration> ahead) {
  if (!ahead) return {};
  return std::chrono::floor<std::chrono::seconds>((now + *ahead).time_since_epoch()).count();
}

class SubscriptionStatusTest : public QObject {
  Q_OBJECT
 private slots:
  void theNextChangeIsTheEarliestAhead() {
    using Ahead = std::optional<Moment::duration>;
    struct Case {
      Ahead expiry, reset;
      Moment::duration next;
    };
    // Without a nearer change the answer is 60 seconds, and dates in the past are passed over.
    // With exactly seven days left a plan isn't expiring soon yet, so that change comes a
    // microsecond after the 30 seconds. A reset 36 hours away changes its day count only after 12
    // hours, so the 60 seconds apply.
    const Case cases[] = {
        {{}, {}, 60s},
        {5s, {}, 5s},
        {-5s, {}, 60s},
        {days(7) + 30s, {}, 30s + 1us},  // it becomes one of the last seven days
        {{}, -5s, 60s},
        {{}, 36h, 60s},
        {{}, days(1) + 30s, 30s},  // two days become one
        {{}, 20s, 20s},
    };
    for (const auto &[expiry, reset, next] : cases) {
      const AccountSubscription plan{.expiredAt = secondsAt(expiry), .nextResetAt = secondsAt(reset)};
      QCOMPARE(nextPlanChange(plan, now) - now, next);
    }
    QCOMPARE(nextPlanChange({}, now) - now, Moment::duration(60s));
  }

  void tellsWhatCanBeDone_data() {
    using Ahead = std::optional<Moment::duration>;
    using enum SubscriptionPlanAction;
    constexpr qint64 gigabyte = 1 << 30;
    QTest::addColumn<AccountSubscription>("plan");
    QTest::addColumn<SubscriptionStatus>("status");
    QTest::addColumn<QList<SubscriptionPlanAction>>("actions");
    const auto row = [](const char *name, Ahead expiry, qint64 left, SubscriptionStatus status,
                        QList<SubscriptionPlanAction> actions, std::optional<AccountPlan> plan = {}) {
      // Of 51 GB, 1 is uploaded and 50 minus `left` are downloaded, so exactly `left` remains.
      // With -5 GB, 56 of 51 are used.
      const AccountSubscription subscription{.upload = gigabyte,
                                             .download = 50 * gigabyte - left,
                                             .transferEnable = 51 * gigabyte,
                                             .expiredAt = secondsAt(expiry),
                                             .plan = std::move(plan)};
      QTest::newRow(name) << subscription << status << actions;
    };
    const SubscriptionStatus low{.lowTraffic = true}, soon{.expiringSoon = true}, expired{.expired = true};
    // The very second of the expiry counts as expired.
    row("expires now", 0s, 20 * gigabyte, expired, {renew});
    // Once expired, only renewing is offered, even though the traffic is used up as well.
    row("expired and used up", -1s, 0, {.lowTraffic = true, .expired = true}, {renew});
    // Both limits are exclusive: exactly seven days or exactly 10 GB left gives no warning, one
    // second or one byte less does.
    row("a week left", days(7), 20 * gigabyte, {}, {});
    row("nearly a week left", days(7) - 1s, 20 * gigabyte, soon, {renew});
    row("10 GB left", days(30), 10 * gigabyte, {}, {});
    row("nearly 10 GB left", days(30), 10 * gigabyte - 1, low, {upgrade, reset});
    row("more used than there was", days(30), -5 * gigabyte, low, {upgrade, reset});
    row("both", 1h, 0, {.lowTraffic = true, .expiringSoon = true}, {renew, upgrade, reset});
    // A plan without an end has nothing to renew; used up, it can only be reset.
    row("without an end", {}, 0, low, {reset}, AccountPlan{.name = "Pack"});
    // A blank plan name counts as no plan, so no action is offered although the traffic is low.
    row("no plan", {}, 0, low, {}, AccountPlan{.name = " "});
  }
  void tellsWhatCanBeDone() {
    QFETCH(const AccountSubscription, plan);
    QTEST(evaluateSubscriptionStatus(plan, now), "status");
    QTEST(availableSubscriptionActions(plan, now), "actions");
    QCOMPARE(availableSubscriptionActions({}, now), QList<SubscriptionPlanAction>());
  }

  void theResetIsCountedDown() {
    MessageCatalog texts("en");
    // The texts are looked up through the application's translators. The catalog removes itself
    // from them when it is destroyed at the end of the test.
    QCoreApplication::installTranslator(&texts);
    QCOMPARE(nextResetText(now, now), "Traffic reset is due. Refresh your plan information.");
    QCOMPARE(nextResetText(now + 59min, now), "Next traffic reset in less than 1 hour");
    // Days and hours are rounded down: 90 minutes give 1 hour, and 49 hours give 2 days and 1
    // hour.
    QCOMPARE(nextResetText(now + 90min, now), "Next traffic reset in 0 days 1 hours");
    QCOMPARE(nextResetText(now + 49h, now), "Next traffic reset in 2 days 1 hours");
  }
};
QTEST_GUILESS_MAIN(SubscriptionStatusTest)
#include "subscription_status_test.moc"

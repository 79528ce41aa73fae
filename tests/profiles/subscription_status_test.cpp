#include "subscription_status.h"

#include <QTest>

#include "message_catalog.h"
#include "records/account.h"

using namespace std::chrono_literals;
using std::chrono::days;

static const Moment now(days(20000));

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

  void theResetIsCountedDown() {
    MessageCatalog texts("en");
    QCoreApplication::installTranslator(&texts);
    QCOMPARE(nextResetText(now, now), "Traffic reset is due. Refresh your plan information.");
    QCOMPARE(nextResetText(now + 59min, now), "Next traffic reset in less than 1 hour");
    QCOMPARE(nextResetText(now + 90min, now), "Next traffic reset in 0 days 1 hours");
    QCOMPARE(nextResetText(now + 49h, now), "Next traffic reset in 2 days 1 hours");
  }
};
QTEST_GUILESS_MAIN(SubscriptionStatusTest)
#include "subscription_status_test.moc"

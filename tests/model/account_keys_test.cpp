#include "account_keys.h"

#include <QTest>

class AccountKeysTest : public QObject {
  Q_OBJECT
 private slots:
  // These keys lie in people's preferences: another form would forget what they chose.
  void keysStayTheSame() {
    const QString rules = "7f602091577b19b4570fdb30b10a9577b455e6bc96646cefc7619dcbc66aef21";
    QCOMPARE(hashAccountRulesKey(" Ann@Example.com\n"), rules);
    QCOMPARE(deriveReminderAccountKey("ann@example.com", {}, {}),
             QString("b0c6184a288edc473cd93dafd602cb79ca548193c5fe0161a01b63b4a777d52e"));
    QCOMPARE(deriveReminderAccountKey({}, {}, " 0F-1 "),
             QString("23308f2127b3332b8288b6a9867ea92fd15ac5e5b9a8d27f6dc93567632dab68"));
    QCOMPARE(
        reminderDisabledKey(" key "),
        "xboard.subscription_entry_reminder.disabled.85d28168cf7e9ee224dc4f727bc0c573fce6f87071514a22d18c1e90654dc37f");
  }

  void theReminderKeyComesFromWhatIsKnown() {
    const QString rules = *hashAccountRulesKey("ann@example.com");
    QCOMPARE(deriveReminderAccountKey("ann@example.com", {}, "id"), deriveReminderAccountKey(" ", rules, "id"));
    QCOMPARE(deriveReminderAccountKey({}, rules.toUpper(), "id"), deriveReminderAccountKey({}, {}, "id"));
    QCOMPARE(deriveReminderAccountKey({}, rules.chopped(1), " "), std::nullopt);
    QCOMPARE(hashAccountRulesKey(" "), std::nullopt);
    QVERIFY_THROWS_EXCEPTION(std::invalid_argument, reminderDisabledKey(" "));
  }
};
QTEST_GUILESS_MAIN(AccountKeysTest)
#include "account_keys_test.moc"

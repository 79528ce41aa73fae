#include "order_key.h"

#include <QRandomGenerator>
#include <QTest>

using Key = std::optional<QString>;

static const QString largest(27, 'z');
static const QString smallest = "A" + QString(26, '0');

class OrderKeyTest : public QObject {
  Q_OBJECT
 private slots:
  void liesBetween_data() {
    QTest::addColumn<QString>("first");
    QTest::addColumn<QString>("second");
    QTest::addColumn<QString>("key");
    const auto add = [](const char *first, const char *second, const QString &key) {
      QTest::addRow("%s and %s", first, second) << first << second << key;
    };
    add("", "", "a0");
    add("a0", "", "a1");
    add("", "a0", "Zz");
    add("", "Zz", "Zy");
    add("Zz", "", "a0");
    add("az", "", "b00");
    add("Yzz", "", "Z0");
    add("", "b00", "az");
    add("", "Z0", "Yzz");
    add("a0", "a1", "a0V");
    add("a0", "a0V", "a0G");
    add("a0V", "a1", "a0l");
    add("a09", "a1", "a0a");
    add("a0", "a01", "a00V");
    add("", "a0V", "a0");
    QTest::newRow("after the largest integer") << largest << "" << largest + "V";
    QTest::newRow("before the smallest integer's fraction") << "" << smallest + "V" << smallest + "G";
  }
  void liesBetween() {
    QFETCH(QString, first);
    QFETCH(QString, second);
    const auto given = [](const QString &key) { return key.isEmpty() ? Key() : Key(key); };
    QTEST(orderKeyBetween(given(first), given(second)), "key");
  }

  void refusesWhatIsNoKeyOrOutOfOrder_data() {
    QTest::addColumn<QString>("first");
    QTest::addColumn<QString>("message");
    QTest::newRow("out of order") << "a2"
                                  << "Second order key must be greater than the first: a2, a1";
    QTest::newRow("equal") << "a1"
                           << "Second order key must be greater than the first: a1, a1";
    QTest::newRow("zero at the end") << "a00"
                                     << "Invalid order key: a00";
    QTest::newRow("too short") << "x0"
                               << "Invalid order key: x0";
    QTest::newRow("empty") << ""
                           << "Invalid order key: ";
    QTest::newRow("smallest integer") << smallest << "Invalid order key: " + smallest;
    QTest::newRow("no head") << "!0"
                             << "Invalid order key head: !";
  }
  void refusesWhatIsNoKeyOrOutOfOrder() {
    QFETCH(QString, first);
    try {
      orderKeyBetween(first, "a1");
      QFAIL("it was taken");
    } catch (const std::invalid_argument &error) {
      QTEST(QString(error.what()), "message");
    }
  }

  void anyNumberOfMovesKeepsTheOrder() {
    QStringList keys = generateOrderKeys(70);
    QCOMPARE(keys.mid(60, 4), (QStringList{"ay", "az", "b00", "b01"}));
    QRandomGenerator random(1);
    for (int i = 0; i < 2000; ++i) {
      const qsizetype place = i % 2 ? random.bounded(keys.size() + 1) : 35;  // half of them into one gap
      keys.insert(place, orderKeyBetween(place > 0 ? Key(keys[place - 1]) : Key(),
                                         place < keys.size() ? Key(keys[place]) : Key()));
    }
    QVERIFY(std::adjacent_find(keys.begin(), keys.end(), std::greater_equal<QString>()) == keys.end());
  }
};
QTEST_GUILESS_MAIN(OrderKeyTest)
#include "order_key_test.moc"

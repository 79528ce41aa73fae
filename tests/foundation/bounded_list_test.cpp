#include "bounded_list.h"

#include <QTest>

class BoundedListTest : public QObject {
  Q_OBJECT
 private slots:
  void keepsTheNewest() {
    BoundedList<int> list(3, {1, 2, 3, 4, 5});
    QCOMPARE(list.items(), (QList<int>{3, 4, 5}));
    list.add(6);
    QCOMPARE(list.items(), (QList<int>{4, 5, 6}));

    BoundedList<int> endless;
    for (int i = 0; i < 2000; ++i) endless.add(i);
    QCOMPARE(endless.items().size(), 2000);
  }

  void anotherItemMakesItAnotherList() {
    const BoundedList<int> before(2, {7, 7});
    BoundedList<int> after = before;
    QVERIFY(after == before);
    after.add(7);
    QVERIFY(!(after == before));
    QCOMPARE(before.items(), after.items());
  }
};
QTEST_GUILESS_MAIN(BoundedListTest)
#include "bounded_list_test.moc"

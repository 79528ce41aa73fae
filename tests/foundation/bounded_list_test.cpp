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

  void aCopyKeepsItsItems() {
    const BoundedList<int> before(3, {1, 2, 3});
    BoundedList<int> after = before, other = before;
    after.add(4);
    other.add(5);
    QCOMPARE(before.items(), (QList<int>{1, 2, 3}));
    QCOMPARE(after.items(), (QList<int>{2, 3, 4}));
    QCOMPARE(other.items(), (QList<int>{2, 3, 5}));
  }

  // Each of thousands of connections changes it in this way.
  void aFullListGrowsWithoutBeingCopied() {
    struct Item {
      std::shared_ptr<int> copies;
      explicit Item(std::shared_ptr<int> copies) : copies(copies) {}
      Item(const Item &other) : copies(other.copies) { ++*copies; }
      Item(Item &&) = default;
      Item &operator=(const Item &) = default;
      Item &operator=(Item &&) = default;
    };
    const auto copies = std::make_shared<int>();
    BoundedList<Item> list(1000);
    for (int i = 0; i < 10000; ++i) {
      BoundedList<Item> next = list;
      next.add(Item(copies));
      list = next;
    }
    QVERIFY(*copies < 20000);
  }
};
QTEST_GUILESS_MAIN(BoundedListTest)
#include "bounded_list_test.moc"

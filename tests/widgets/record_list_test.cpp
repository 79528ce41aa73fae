#include "record_list.h"

#include <QSignalSpy>

#include "../widgets/test_window.h"
#include "bounded_list.h"

static bool isOdd(const int &number) { return number % 2; }

class RecordListTest : public QObject {
  Q_OBJECT

  RecordList<int> m_list{[](const int &number) { return QVariantMap{{"number", number}}; }};

  QList<int> shown() const {
    QList<int> numbers;
    for (int row = 0; row < m_list.rowCount(); ++row) numbers.append(m_list.at(row));
    return numbers;
  }

 private slots:
  void tellsWhatCameAndWent_data() {
    QTest::addColumn<QList<int>>("next");
    QTest::addColumn<int>("removed");
    QTest::addColumn<int>("inserted");
    QTest::newRow("grown") << QList{1, 2, 3, 4, 5, 6, 7} << 0 << 1;
    QTest::newRow("full") << QList{4, 5, 6, 7, 8, 9} << 2 << 2;
    QTest::newRow("overrun") << QList{11, 12, 13} << 3 << 2;
    QTest::newRow("emptied") << QList<int>() << 3 << 0;
    QTest::newRow("begun anew") << QList{5, 6, 7, 1} << 2 << 2;
  }
  void tellsWhatCameAndWent() {
    QFETCH(QList<int>, next);
    m_list.search(&isOdd);
    m_list.update({});
    m_list.update({1, 2, 3, 4, 5, 6});

    int removed = 0, inserted = 0;
    QObject listener;
    connect(&m_list, &QAbstractItemModel::rowsRemoved, &listener,
            [&](const QModelIndex &, int first, int last) { removed += last - first + 1; });
    connect(&m_list, &QAbstractItemModel::rowsInserted, &listener,
            [&](const QModelIndex &, int first, int last) { inserted += last - first + 1; });
    const QSignalSpy resets(&m_list, &QAbstractItemModel::modelReset);
    m_list.update(next);

    next.removeIf([](int number) { return !isOdd(number); });
    QCOMPARE(shown(), next);
    QTEST(removed, "removed");
    QTEST(inserted, "inserted");
    QCOMPARE(resets.size(), 0);
  }

  // A full list has as many rows as before, and all of them have moved.
  void aFullListKeepsItsPlaceOrFollows_data() {
    QTest::addColumn<bool>("follow");
    QTest::newRow("reading") << false;
    QTest::newRow("following") << true;
  }
  void aFullListKeepsItsPlaceOrFollows() {
    QFETCH(bool, follow);
    BoundedList<int> numbers(100);
    const auto grow = [&](int count) {
      for (; count > 0; --count) numbers.add(numbers.items().isEmpty() ? 0 : numbers.items().last() + 1);
      m_list.update(numbers.items());
    };
    m_list.search([](const int &) { return true; });
    m_list.update({});
    grow(100);

    TestWindow page({400, 400});
    page.engine.rootContext()->setContextProperty("rows", &m_list);
    page.show(R"(FollowToEndScrollView { objectName: "list"; anchors.fill: parent; model: rows
                   footer: Item { height: 84 }
                   delegate: Text { required property var entry
                     objectName: "row-" + entry.number; text: entry.number; height: 20 + entry.number % 3 * 10 } })");
    QQuickItem *list = page.item("list");
    const auto isSeen = [&](int number) {
      const QQuickItem *row = page.item(QStringLiteral("row-%1").arg(number));
      return row && QRectF(0, 0, 400, 400).contains(row->mapRectToScene(row->boundingRect()));
    };
    QTRY_VERIFY(isSeen(99));
    if (!follow) {
      list->setProperty("follow", false);
      QMetaObject::invokeMethod(list, "positionViewAtIndex", Q_ARG(int, 70), Q_ARG(int, 0));
      QTRY_VERIFY(isSeen(70));
    }
    for (int i = 0; i < 10; ++i) {
      grow(3);
      QTest::qWait(30);
    }
    if (follow) {
      QTRY_VERIFY(isSeen(129));
    } else {
      QCOMPARE(page.item("row-70")->mapToScene({}).y(), 0);
    }
  }
};
QTEST_MAIN(RecordListTest)
#include "record_list_test.moc"

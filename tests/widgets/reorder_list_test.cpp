#include "test_window.h"

// Rows that are moved by the mouse.
class ReorderListTest : public QObject {
  Q_OBJECT

  // Twelve rows below a head, of which the window shows some.
  struct Rows : TestWindow {
    Rows() : TestWindow({400, 400}) {
      show(R"(ReorderList {
        function names(): string {
          return Array.from({ length: count }, (_, i) => model.get(i).name).join("")
        }

        function removeSecond() { model.remove(1) }

        objectName: "rows"
        anchors.fill: parent
        anchors.margins: 50
        spacing: 8
        header: Item { height: 60 }
        model: ListModel {
          Component.onCompleted: { for (const name of "abcdefghijkl") append({ name }) }
        }
        onMoved: (from, to) => model.move(from, to, 1)
        delegate: ReorderRow {
          id: row

          required property string name

          Item {
            width: parent.width
            height: 52

            ReorderHandle {
              objectName: "handle-" + row.name
              row: row
              locked: row.name === "c"
            }

            TextButton {
              objectName: "edit-" + row.name
              x: 100
              text: "Edit"
            }
          }
        }
      })");
    }

    QString names() const {
      QString names;
      QMetaObject::invokeMethod(item("rows"), "names", Q_RETURN_ARG(QString, names));
      return names;
    }
    bool isAt(const char *end) const { return item("rows")->property(end).toBool(); }
    bool isHeld() const { return item("rows")->property("held").toInt() >= 0; }

    void take(const QString &name) {
      const QQuickItem *handle = item("handle-" + name);
      m_place = handle->mapToScene({handle->width() / 2, handle->height() / 2}).toPoint();
      QTest::mousePress(window.get(), Qt::LeftButton, {}, m_place);
    }
    void pull(int distance) {
      for (const int end = m_place.y() + distance; m_place.y() != end;) {
        m_place.ry() += qBound(-15, end - m_place.y(), 15);
        QTest::mouseMove(window.get(), m_place);
      }
    }
    void letGo() {
      QTest::mouseRelease(window.get(), Qt::LeftButton, {}, m_place);
      QTRY_VERIFY(!isHeld());
    }
    void turnWheel() {
      QWheelEvent turn(m_place, m_place, {}, {0, -240}, Qt::LeftButton, {}, Qt::NoScrollPhase, false);
      QCoreApplication::sendEvent(window.get(), &turn);
    }

   private:
    QPoint m_place;
  };

 private slots:
  void landsWhereItIsLetGo_data() {
    QTest::addColumn<QString>("name");
    QTest::addColumn<int>("distance");
    QTest::addColumn<QString>("names");
    QTest::newRow("down") << "a" << 120 << "bcadefghijkl";
    QTest::newRow("between two") << "a" << 150 << "bcdaefghijkl";
    QTest::newRow("up") << "d" << -120 << "adbcefghijkl";
    QTest::newRow("hardly moved") << "b" << 20 << "abcdefghijkl";
    QTest::newRow("over the head") << "b" << -90 << "bacdefghijkl";
    QTest::newRow("outside the window") << "d" << -1000 << "dabcefghijkl";
    QTest::newRow("locked") << "c" << 60 << "abcdefghijkl";
  }
  void landsWhereItIsLetGo() {
    QFETCH(QString, name);
    QFETCH(int, distance);
    QFETCH(QString, names);
    Rows rows;
    rows.take(name);
    rows.pull(distance);
    rows.letGo();
    QCOMPARE(rows.names(), names);
    QCOMPARE(rows.item("handle-" + name)->property("down"), false);
  }

  void scrollsAtTheEdge() {
    Rows rows;
    rows.take("b");
    rows.pull(200);
    QTRY_VERIFY(rows.isAt("atYEnd"));
    rows.letGo();
    QCOMPARE(rows.names(), "acdefghijklb");
    QVERIFY(rows.isAt("atYEnd"));

    rows.take("b");
    rows.pull(-280);
    QTRY_VERIFY(rows.isAt("atYBeginning"));
    rows.letGo();
    QCOMPARE(rows.names(), "bacdefghijkl");
  }

  void staysAtThePointerWhenTheWheelTurns() {
    Rows rows;
    rows.take("a");
    rows.pull(60);
    for (int i = 0; i < 6; ++i) {
      rows.turnWheel();
      QTest::qWait(150);
    }
    QVERIFY(rows.isAt("atYEnd"));
    rows.letGo();
    QCOMPARE(rows.names().indexOf('a'), 9);
  }

  void theKeyboardGoesOnWhereARowWasDeleted() {
    Rows rows;
    for (const char *next : {"handle-c", "handle-d"}) {
      rows.item("handle-" + rows.names().first(2).last(1))->forceActiveFocus();
      rows.press(Qt::Key_Left);
      QMetaObject::invokeMethod(rows.item("rows"), "removeSecond");
      QTRY_VERIFY(rows.item(next)->hasActiveFocus());
    }
  }

  void theKeyboardGoesFromRowToRow() {
    Rows rows;
    rows.item("edit-b")->forceActiveFocus();
    for (const auto &[key, name] : {std::pair{Qt::Key_Down, "edit-c"},
                                    {Qt::Key_Down, "edit-d"},
                                    {Qt::Key_End, "edit-l"},
                                    {Qt::Key_PageUp, "edit-h"},
                                    {Qt::Key_Home, "edit-a"}}) {
      rows.press(key);
      QVERIFY2(rows.item(name)->hasActiveFocus(), name);
    }
    QVERIFY(rows.isAt("atYBeginning"));
    QCOMPARE(rows.names(), "abcdefghijkl");
  }

  void aRowThatTheArrowKeysMoveStaysInSight() {
    Rows rows;
    rows.item("handle-a")->forceActiveFocus();
    for (int i = 0; i < 8; ++i) rows.press(Qt::Key_Down);
    QCOMPARE(rows.names(), "bcdefghiajkl");
    const QQuickItem *list = rows.item("rows"), *handle = rows.item("handle-a");
    QTRY_VERIFY(list->contains(handle->mapToItem(list, {0, handle->height()})));
  }

  void escapeLeavesAllAsItWas() {
    Rows rows;
    rows.take("a");
    rows.pull(120);
    rows.press(Qt::Key_Escape);
    rows.pull(60);
    QTRY_VERIFY(!rows.isHeld());
    rows.pull(-30);
    rows.letGo();
    QCOMPARE(rows.names(), "abcdefghijkl");

    rows.take("a");
    rows.pull(120);
    rows.letGo();
    QCOMPARE(rows.names(), "bcadefghijkl");
  }
};
QTEST_MAIN(ReorderListTest)
#include "reorder_list_test.moc"

#include "save_dialog.h"

#include <QApplication>
#include <QFileDialog>
#include <QTemporaryDir>
#include <QTest>

#include "../foundation/result_of.h"
#include "shared_result.h"

class SaveDialogTest : public QObject {
  Q_OBJECT

  static QFileDialog *dialog() { return qobject_cast<QFileDialog *>(QApplication::activeModalWidget()); }

 private slots:
  void givesTheChosenPathOrNone() {
    const QTemporaryDir folder;
    const SharedResult<std::optional<QString>> saved(chooseSavePath("a.log", folder.path()));
    QTRY_VERIFY(dialog());
    static_cast<QDialog *>(dialog())->accept();
    QCOMPARE(resultOf(saved.join()), folder.filePath("a.log"));

    const SharedResult<std::optional<QString>> cancelled(chooseSavePath("a.log", folder.path()));
    QTRY_VERIFY(dialog());
    dialog()->reject();
    QCOMPARE(resultOf(cancelled.join()), std::nullopt);
  }
};

// QTEST_MAIN makes no QApplication here, which the system's dialogs need.
int main(int count, char **arguments) {
  QApplication application(count, arguments);
  SaveDialogTest test;
  return QTest::qExec(&test, count, arguments);
}
#include "save_dialog_test.moc"

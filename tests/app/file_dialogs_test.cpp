#include "file_dialogs.h"

#include <QApplication>
#include <QFileDialog>
#include <QTemporaryDir>
#include <QTest>

#include "../foundation/result_of.h"
#include "shared_result.h"

class FileDialogsTest : public QObject {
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

  void givesFilesThatAreThere() {
    const SharedResult<QStringList> opened(chooseFiles(false));
    QTRY_VERIFY(dialog());
    dialog()->selectFile(QCoreApplication::applicationFilePath());
    static_cast<QDialog *>(dialog())->accept();
    QCOMPARE(resultOf(opened.join()), QStringList(QCoreApplication::applicationFilePath()));

    const SharedResult<QStringList> cancelled(chooseFiles(true));
    QTRY_VERIFY(dialog());
    dialog()->reject();
    QCOMPARE(resultOf(cancelled.join()), QStringList());
  }
};

// QTEST_MAIN makes no QApplication here, which the system's dialogs need.
int main(int count, char **arguments) {
  QApplication application(count, arguments);
  FileDialogsTest test;
  return QTest::qExec(&test, count, arguments);
}
#include "file_dialogs_test.moc"

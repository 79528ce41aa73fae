#include "replace_file.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>
#include <system_error>

#include "full_disk.h"
#include "replaced_file.h"

class ReplaceFileTest : public QObject {
  Q_OBJECT
 private slots:
  void writesForTheOwnerAlone() {
    const QString path = m_folder.filePath("profiles/1.yaml");
    replaceFile(path, "first", onlyForOwner | QFile::ReadGroup | QFile::ReadOther);
    replaceFile(path, "second");
    QCOMPARE(contentOf(path), "second");
    QCOMPARE(QFile::permissions(path), onlyForOwner | QFile::ReadUser | QFile::WriteUser);
  }

  void aFullDiskLeavesTheOldFile() {
    const QString path = m_folder.filePath("config.yaml");
    replaceFile(path, "old");
    int error = 0;
    try {
      const FullDisk disk(1000);
      replaceFile(path, QByteArray(1500, 'x'));
    } catch (const std::system_error &failure) {
      error = failure.code().value();
    }
    QCOMPARE(error, EFBIG);
    QCOMPARE(contentOf(path), "old");
    QCOMPARE(QDir(m_folder.path()).entryList(QDir::Files), QStringList{"config.yaml"});
  }

  void theFormerFileComesBackOnAFullDisk() {
    const QTemporaryDir folder;
    const QString path = folder.filePath("7.yaml");
    replaceFile(path, QByteArray(1000, 'a'));
    {
      const ReplacedFile file(path, QByteArray(1000, 'b'));
      file.write();
      const FullDisk disk;
      file.putBack();
    }
    QCOMPARE(contentOf(path), QByteArray(1000, 'a'));
    QCOMPARE(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList("7.yaml"));
  }

  void whatAKilledWriteLeftGoesLater() {
    const QTemporaryDir folder;
    const QDir dir(folder.path());
    const auto leave = [&](const QString &name, int hoursAgo) {
      QFile file(dir.filePath(name));
      QVERIFY(file.open(QFile::WriteOnly));
      file.setFileTime(QDateTime::currentDateTime().addSecs(-3600 * hoursAgo), QFile::FileModificationTime);
    };
    leave("a.yaml.fAHcnC.unfinished", 1);
    leave("a.yaml.BacKup", 1);
    leave("b.yaml.qXsTuv.unfinished", 0);  // somebody may be writing it

    replaceFile(dir.filePath("c.yaml"), "c");

    QCOMPARE(dir.entryList(QDir::Files), (QStringList{"a.yaml.BacKup", "b.yaml.qXsTuv.unfinished", "c.yaml"}));
  }

  void aLinkStaysALink() {
    const QString path = m_folder.filePath("target.yaml"), link = m_folder.filePath("link.yaml");
    replaceFile(path, "old");
    QVERIFY(QFile::link(path, link));
    replaceFile(link, "new");
    QVERIFY(QFileInfo(link).isSymLink());
    QCOMPARE(contentOf(path), "new");
  }

 private:
  static QByteArray contentOf(const QString &path) {
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }

  QTemporaryDir m_folder;
};
QTEST_GUILESS_MAIN(ReplaceFileTest)
#include "replace_file_test.moc"

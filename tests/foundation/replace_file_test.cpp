#include "replace_file.h"

#include <signal.h>
#include <sys/resource.h>

#include <QDir>
#include <QTemporaryDir>
#include <QTest>
#include <system_error>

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
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{1000, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    int error = 0;
    try {
      replaceFile(path, QByteArray(1500, 'x'));
    } catch (const std::system_error &failure) {
      error = failure.code().value();
    }
    setrlimit(RLIMIT_FSIZE, &limit);
    QCOMPARE(error, EFBIG);
    QCOMPARE(contentOf(path), "old");
    QCOMPARE(QDir(m_folder.path()).entryList(QDir::Files), QStringList{"config.yaml"});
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

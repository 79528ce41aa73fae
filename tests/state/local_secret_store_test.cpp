#include "local_secret_store.h"

#include <QDirIterator>
#include <QTest>

#include "account_keys.h"
#include "crypto.h"
#include "program_home.h"

static constexpr QFile::Permissions ownerOnly =
    QFile::ReadOwner | QFile::WriteOwner | QFile::ReadUser | QFile::WriteUser;

class LocalSecretStoreTest : public QObject {
  Q_OBJECT
 private slots:
  void keepsSecretsForTheUserAlone() {
    const ProgramHome home;
    LocalSecretStore store(home.paths());
    QCOMPARE(resultOf(store.read("xboard.token")), std::nullopt);
    QCOMPARE(filesOf(home), QStringList());  // not even a key

    resultOf(store.write("xboard.token", "geheim ä"));
    resultOf(store.write("empty", ""));

    QCOMPARE(resultOf(LocalSecretStore(home.paths()).read("xboard.token")), "geheim ä");
    QCOMPARE(resultOf(store.read("empty")), "");
    QCOMPARE(QFile::permissions(folderOf(home)), ownerOnly | QFile::ExeOwner | QFile::ExeUser);
    QCOMPARE(filesOf(home).size(), 3);
    for (const QString &file : filesOf(home)) {
      QCOMPARE(QFile::permissions(file), ownerOnly);
      QVERIFY(!file.contains("token"));
      QVERIFY(!readFile(file)->contains("geheim"));
    }

    resultOf(store.remove("xboard.token"));
    resultOf(store.remove("xboard.token"));
    QCOMPARE(resultOf(store.read("xboard.token")), std::nullopt);
  }

  void whatItCantReadIsAFailure() {
    const ProgramHome home;
    LocalSecretStore store(home.paths());
    resultOf(store.write("a", "1"));
    const QString file = filesOf(home).filter(".secret").first();

    QFile::copy(file, folderOf(home) + '/' + sha256Hex("b") + ".secret");
    QVERIFY_THROWS_EXCEPTION(DecryptionFailure, resultOf(store.read("b")));  // sealed for another name
    replaceFile(file, QByteArray(27, 'x').toBase64());
    QVERIFY_THROWS_EXCEPTION(std::invalid_argument, resultOf(store.read("a")));
  }

  void goesOnAfterItsKeyWasDamaged() {
    const ProgramHome home;
    LocalSecretStore store(home.paths());
    resultOf(store.write("a", "1"));
    replaceFile(folderOf(home) + "/.master-key", QByteArray(16, 'x').toBase64());
    QVERIFY_THROWS_EXCEPTION(FormatError, resultOf(store.read("a")));
    QCOMPARE(resultOf(store.read("b")), std::nullopt);

    resultOf(store.write("b", "2"));
    QCOMPARE(resultOf(store.read("b")), "2");
    QCOMPARE(resultOf(store.read("a")), std::nullopt);
    const QStringList aside = QDir(home.file("")).entryList({".secure-storage.damaged-*"}, QDir::Dirs | QDir::Hidden);
    QCOMPARE(aside.size(), 1);
    QCOMPARE(QDir(home.file(aside[0])).entryList(QDir::Files | QDir::Hidden).size(), 2);
  }

 private:
  static QString folderOf(const ProgramHome &home) { return home.file(".secure-storage"); }
  static QStringList filesOf(const ProgramHome &home) {
    QStringList files;
    QDirIterator found(folderOf(home), QDir::Files | QDir::Hidden);
    while (found.hasNext()) files.append(found.next());
    return files;
  }
};
QTEST_GUILESS_MAIN(LocalSecretStoreTest)
#include "local_secret_store_test.moc"

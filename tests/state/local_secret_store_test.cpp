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

    replaceFile(folderOf(home) + "/.master-key", QByteArray(16, 'x').toBase64());
    QVERIFY_THROWS_EXCEPTION(FormatError, resultOf(store.write("c", "1")));
    QVERIFY_THROWS_EXCEPTION(FormatError, resultOf(store.read("b")));
    QCOMPARE(resultOf(store.read("c")), std::nullopt);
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

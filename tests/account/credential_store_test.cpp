#include "credential_store.h"

#include <QDirIterator>
#include <QTest>

#include "../foundation/full_disk.h"
#include "../state/program_home.h"
#include "failures.h"

// The files below a folder, by their path in it.
using Files = QMap<QString, QByteArray>;

static Files filesIn(const QString &folder) {
  Files files;
  QDirIterator found(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
  while (found.hasNext()) {
    const QString path = found.next();
    if (const auto content = readFile(path)) files[QDir(folder).relativeFilePath(path)] = *content;
  }
  return files;
}

static void putFiles(const Files &files, const QString &folder) {
  QDir(folder).removeRecursively();
  for (auto file = files.begin(); file != files.end(); ++file) {
    const QString path = folder + '/' + file.key();
    QDir().mkpath(QFileInfo(path).path());
    replaceFile(path, file.value());
  }
}

// The states in which a folder is while a task runs. Most of its steps begin with an event, and the disk is at rest
// when that comes.
class FolderStates : public QObject {
 public:
  explicit FolderStates(const QString &folder) : all{filesIn(folder)}, m_folder(folder) {
    qApp->installEventFilter(this);
  }

  QList<Files> all;

 protected:
  bool eventFilter(QObject *, QEvent *) override {
    const Files now = filesIn(m_folder);
    if (now != all.last()) all.append(now);
    return false;
  }

 private:
  const QString m_folder;
};

// One run of the program.
struct Run {
  explicit Run(const ProgramHome &home) : preferences(home.paths()), secrets(home.paths()) {}
  SavedLoginSnapshot load() { return resultOf(store.load()); }

  Preferences preferences;
  LocalSecretStore secrets;
  CredentialStore store{preferences, secrets};
};

class CredentialStoreTest : public QObject {
  Q_OBJECT

  const LoginPrefill anna{"Anna@example.com", "anna's password"}, ben{"ben@example.com", "ben's password"};
  const SavedSession annas{QUrl("https://a.example.com/login"), "anna-token", "anna-auth", false, true};
  const SavedSession bens{QUrl("https://b.example.com/login"), "ben-token", "ben-auth"};

 private slots:
  void keepsALoginOverTheEndOfTheProgram() {
    const ProgramHome home;
    resultOf(Run(home).store.save(anna, true, annas));
    const SavedLoginSnapshot saved = Run(home).load();
    QCOMPARE(saved, (SavedLoginSnapshot{anna, {true, true}, annas}));
    QVERIFY(saved.hasSessionFor(" anna@example.com"));

    // Who gets in by his session types no password, and keeps the one that is saved.
    resultOf(Run(home).store.save({"anna@example.com", ""}, false, annas));
    QCOMPARE(Run(home).load(), (SavedLoginSnapshot{{"anna@example.com", anna.password}, {true, false}, annas}));

    resultOf(Run(home).store.revokeSession());
    QCOMPARE(Run(home).load(), (SavedLoginSnapshot{{"anna@example.com", anna.password}, {true, false}}));
    resultOf(Run(home).store.forget());
    QCOMPARE(Run(home).load(), SavedLoginSnapshot());
    QCOMPARE(filesIn(home.file(".secure-storage")).keys(), QStringList(".master-key"));
  }

  void findsAWholeLoginOrNoneWhereverItWasKilled() {
    const SavedSession newer{QUrl("https://c.example.com/login"), "newer-token", "newer-auth"};
    const SavedSession refreshed{annas.endpoint, "new-token", annas.authData, false, true};
    const struct {
      const char *name;
      std::function<QCoro::Task<>(CredentialStore &)> change;
      QList<SavedSession> wholeSessions;
    } changes[]{
        {"sign in again", [&](CredentialStore &store) { return store.save(anna, true, newer); }, {annas, newer}},
        {"sign in as another", [&](CredentialStore &store) { return store.save(ben, true, bens); }, {annas, bens}},
        {"refresh",
         [&](CredentialStore &store) { return store.refreshToken(anna.email, annas.token, refreshed.token); },
         {annas, refreshed}},
        {"sign out", [](CredentialStore &store) { return store.revokeSession(); }, {annas}},
        {"forget", [](CredentialStore &store) { return store.forget(); }, {annas}},
    };
    for (const auto &[name, change, wholeSessions] : changes) {
      const ProgramHome home;
      resultOf(Run(home).store.save(anna, true, annas));
      const QList<SavedLoginSnapshot> found = foundAfterKillDuring(home, change);
      QVERIFY2(found.size() > 1, name);
      for (const SavedLoginSnapshot &login : found) {
        QVERIFY2(!login.session || wholeSessions.contains(*login.session), name);
        QVERIFY2(!login.session || login.hasSessionFor(login.session->token == bens.token ? ben.email : anna.email),
                 name);
        QVERIFY2(login.prefill.password.isEmpty() || login.prefill == anna || login.prefill == ben, name);
      }
    }
  }

  void aNewPasswordLeavesTheSessionWhole() {
    const ProgramHome home;
    resultOf(Run(home).store.save(anna, true, annas));
    const LoginPrefill changed{anna.email, "another"};
    const auto found =
        foundAfterKillDuring(home, [&](CredentialStore &store) { return store.changePassword(changed); });
    for (const SavedLoginSnapshot &login : found)
      QCOMPARE(login, (SavedLoginSnapshot{login.prefill, {true, true}, annas}));
    QCOMPARE(found.first().prefill, anna);
    QCOMPARE(found.last().prefill, changed);

    resultOf(Run(home).store.changePassword(ben));
    QCOMPARE(Run(home).load().prefill, changed);

    {
      const FullDisk disk;
      QVERIFY_THROWS_EXCEPTION(XboardStorageException, resultOf(Run(home).store.changePassword(anna)));
    }
    QCOMPARE(Run(home).load(), (SavedLoginSnapshot{{anna.email, ""}, {true, true}, annas}));
  }

  void aLaterChangeWinsOverASaveThatStillRuns() {
    const ProgramHome home;
    Run run(home);
    const SharedResult<> save(run.store.save(anna, true, annas));
    const SharedResult<> revocation(run.store.revokeSession());
    QVERIFY_THROWS_EXCEPTION(XboardStorageException, resultOf(save.join()));
    resultOf(revocation.join());
    QCOMPARE(run.load().session, std::nullopt);
    QCOMPARE(Run(home).load().session, std::nullopt);
  }

  void doesWhatCanBeDoneWithoutTheSecretStore() {
    const ProgramHome home;
    resultOf(Run(home).store.save(anna, true, annas));
    home.blockSecrets();

    QVERIFY(Run(home).load().storageError);
    QCOMPARE(Run(home).load().prefill.email, anna.email);
    QVERIFY_THROWS_EXCEPTION(XboardStorageException, resultOf(Run(home).store.save(ben, true, bens)));
    QCOMPARE(Run(home).load(), (SavedLoginSnapshot{{ben.email, ""}, {true, false}, {}, true}));
    resultOf(Run(home).store.forget());
    QCOMPARE(Run(home).load(), SavedLoginSnapshot());
  }

  void takesOverThePasswordOfAFormerVersion() {
    const ProgramHome home;
    home.writePreferences(R"({"xboard.remember_me": true, "xboard.email": "Anna@example.com"})");
    resultOf(LocalSecretStore(home.paths()).write("xboard.password", anna.password));
    for (int start = 1; start <= 2; ++start) QCOMPARE(Run(home).load().prefill, anna);
    QCOMPARE(resultOf(LocalSecretStore(home.paths()).read("xboard.password")), std::nullopt);
  }

 private:
  // What the next start finds if the program is killed after any of the change's writes.
  static QList<SavedLoginSnapshot> foundAfterKillDuring(const ProgramHome &home,
                                                        const std::function<QCoro::Task<>(CredentialStore &)> &change) {
    Run run(home);
    const FolderStates states(home.file(""));
    resultOf(change(run.store));
    QList<SavedLoginSnapshot> found;
    for (const Files &state : states.all) {
      const ProgramHome next;
      putFiles(state, next.file(""));
      found.append(Run(next).load());
    }
    return found;
  }
};
QTEST_GUILESS_MAIN(CredentialStoreTest)
#include "credential_store_test.moc"

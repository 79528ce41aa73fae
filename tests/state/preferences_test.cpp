#include "preferences.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QTest>

#include "program_start.h"

class PreferencesTest : public QObject {
  Q_OBJECT
 private slots:
  // First, since a process with threads can't be forked safely.
  void aKilledProgramLeavesAWholeFile() {
    const ProgramHome home;
    for (int run = 0; run < 20; ++run) {
      const pid_t program = fork();
      if (program == 0) {
        for (char fill = 'a';; fill = fill == 'z' ? 'a' : fill + 1)
          home.writePreferences(dumpJson({{"size", 300'000}, {"text", std::string(300'000, fill)}}));
      }
      QTest::qSleep(20 + 3 * run);
      kill(program, SIGKILL);
      waitpid(program, nullptr, 0);

      const Preferences preferences(home.paths());
      if (!preferences.keys().isEmpty())
        QCOMPARE(preferences.read<QString>("text")->size(), preferences.read<int>("size"));
    }
  }

  void remembersValuesByKey() {
    const ProgramHome home;
    Preferences preferences(home.paths());
    resultOf(preferences.write("xboard.remember_me", true));
    resultOf(preferences.write("hosts", QStringList{"a", "b"}));
    resultOf(preferences.write("gone", 1));
    resultOf(preferences.remove("gone"));

    const Preferences later(home.paths());
    QCOMPARE(later.keys(), (QStringList{"xboard.remember_me", "hosts"}));
    QCOMPARE(later.read<bool>("xboard.remember_me"), true);
    QCOMPARE(later.read<QStringList>("hosts"), (QStringList{"a", "b"}));
    QCOMPARE(later.read<int>("gone"), std::nullopt);
    QVERIFY_THROWS_EXCEPTION(FormatError, later.read<int>("hosts"));
    QCOMPARE(later.readOr("hosts", 7), 7);
    QCOMPARE(QFile::permissions(home.file("preferences.json")) & ~onlyForOwner, QFile::ReadUser | QFile::WriteUser);
  }

  void writesLandInTheOrderOfTheCalls() {
    const ProgramHome home;
    bool slow = true;
    Preferences preferences(home.paths(), [&](const QString &path, const QByteArray &bytes) {
      if (std::exchange(slow, false)) QThread::msleep(50);
      replaceFile(path, bytes);
    });
    const QCoro::Task<> first = preferences.write("a", 1);
    const QCoro::Task<> second = preferences.write("a", 2);
    const QCoro::Task<> third = preferences.write("b", 3);
    resultOf(preferences.pendingWrites());
    QCOMPARE(home.preferences(), R"({"a":2,"b":3})");
  }

  void aFailedWriteChangesNothingAndSaysWhy_data() {
    QTest::addColumn<int>("error");
    QTest::addColumn<QString>("text");
    QTest::newRow("access")
        << EACCES << "保存本地配置失败：配置目录或文件访问被拒绝，请检查访问权限（PREF-ACCESS，系统错误码 13）。";
    QTest::newRow("read-only")
        << EROFS << "保存本地配置失败：配置目录或文件访问被拒绝，请检查访问权限（PREF-ACCESS，系统错误码 30）。";
    QTest::newRow("full") << ENOSPC << "保存本地配置失败：磁盘空间不足或存储空间不可用（PREF-DISK，系统错误码 28）。";
    QTest::newRow("broken disk") << EIO << "保存本地配置失败：文件读写失败（PREF-IO，系统错误码 5）。";
    QTest::newRow("refused") << 0 << "保存本地配置失败：本地存储组件未能完成操作（PREF-STORAGE）。";
  }
  void aFailedWriteChangesNothingAndSaysWhy() {
    QFETCH(int, error);
    QFETCH(QString, text);
    const ProgramHome home;
    home.writePreferences(R"({"config":"{}"})");
    ProgramStart start(home, [=](const QString &, const QByteArray &) {
      if (error) throw std::system_error(error, std::generic_category());
      throw std::runtime_error("refused");
    });

    QString failure;
    try {
      resultOf(start.store.saveConfig({}));
    } catch (const PreferenceStorageException &exception) {
      failure = exception.what();
    }

    QCOMPARE(failure, text);
    QCOMPARE(start.preferences.read<QString>("config"), "{}");
    QCOMPARE(home.preferences(), R"({"config":"{}"})");
  }
};
QTEST_GUILESS_MAIN(PreferencesTest)
#include "preferences_test.moc"

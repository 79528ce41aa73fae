#include "core_rights.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include "../foundation/result_of.h"
#include "replace_file.h"

class CoreRightsTest : public QObject {
  Q_OBJECT
 private slots:
  void theUserIsAskedUntilTheCoreHasItsRights() {
    const QTemporaryDir mac;
    qputenv("TARSIL_SANDBOX", QFile::encodeName(mac.path()));
    for (const QString tool : {"stat", "osascript"})
      QFile::link(QCoreApplication::applicationDirPath() + "/../sandbox/mac", mac.filePath(tool));
    const CommandRunner system(mac.path());
    const QString core = mac.filePath(R"(it's "a" \core $(reboot) && é)");
    replaceFile(core, "");
    const auto authorize = [&] { return resultOf(authorizeCoreExecutable(system, core, this)); };

    replaceFile(mac.filePath("mac.json"), R"({"prompt":"cancel"})");
    QCOMPARE(authorize(), AuthorizeCode::error);
    QVERIFY(!resultOf(isCoreExecutablePrivileged(system, core)));

    replaceFile(mac.filePath("mac.json"),
                R"({"answers":{"chown":{"exit":1,"err":"chown: core: Read-only file system"}}})");
    QVERIFY_THROWS_EXCEPTION(ChangeDenied, authorize());

    replaceFile(mac.filePath("mac.json"), R"({"prompt":"grant"})");
    QCOMPARE(authorize(), AuthorizeCode::success);
    QVERIFY(resultOf(isCoreExecutablePrivileged(system, core)));
    QCOMPARE(authorize(), AuthorizeCode::none);

    // Nobody gives his password for nothing.
    const QString download = mac.filePath("AppTranslocation");
    QVERIFY(QDir().mkpath(download));
    replaceFile(download + "/core", "");
    QVERIFY_THROWS_EXCEPTION(ChangeDenied, resultOf(authorizeCoreExecutable(system, download + "/core", this)));
  }

  void privilegedIsOnlyARootsFileWithTheUsersBit_data() {
    QTest::addColumn<QByteArray>("told");
    QTest::addColumn<bool>("privileged");
    QTest::newRow("both") << QByteArray("root:admin -rwsr-xr-x") << true;
    QTest::newRow("the group's bit") << QByteArray("root:admin -rwxrwsr-x") << false;
    QTest::newRow("another group") << QByteArray("root:administrators -rwsr-xr-x") << false;
    QTest::newRow("nothing") << QByteArray() << false;
  }
  void privilegedIsOnlyARootsFileWithTheUsersBit() {
    QFETCH(QByteArray, told);
    const QTemporaryDir tools;
    replaceFile(tools.filePath("stat"), "#!/bin/sh\necho '" + told + "'\n",
                QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    QTEST(resultOf(isCoreExecutablePrivileged(CommandRunner(tools.path()), "/core")), "privileged");
  }
};
QTEST_GUILESS_MAIN(CoreRightsTest)
#include "core_rights_test.moc"

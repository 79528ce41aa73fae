#include <QTemporaryDir>

#include "../backend/backend_client.h"
#include "../widgets/test_window.h"
#include "app_update_controller.h"
#include "app_update_download_controller.h"

using namespace std::chrono_literals;
using Status = AppUpdateDownloadController::AppUpdateDownloadStatus;
using CheckStatus = AppUpdateController::AppUpdateCheckStatus;

class AppUpdateTest : public QObject {
  Q_OBJECT

  inline static const Json quick{{"/files/Tarsil-99.0.0.pkg", {{"seconds", 0}}}};

  struct Program : BackendClient {
    Program(const SandboxBackend &sandbox, const Json &answers = quick, const QString &version = "1.0.0+1")
        : BackendClient(sandbox.deployment),
          service(backend.requests, backend.config, sandbox.deployment),
          check(services, service, download, version, [this] { return now; }) {
      sandbox.change({{"answers", answers}});
    }

    QCoro::Task<bool> open(QString file) {
      opened.append(file);
      co_return opens;
    }
    QStringList left() const {
      return QDir(temporary.filePath("tarsil-app-updates")).entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    }
    UpdatePackageInfo offer() { return *resultOf(service.checkForUpdate("1.0.0", false, {})).package; }
    Status downloaded() {
      download.start(offer());
      if (!QTest::qWaitFor([&] { return !download.isActive(); }, 10000)) return Status::downloading;
      return download.status();
    }
    Status installed() {
      download.install();
      return QTest::qWaitFor([&] { return !download.isActive(); }, 10000) ? download.status() : Status::installing;
    }

    std::chrono::system_clock::time_point now = std::chrono::system_clock::now();
    QTemporaryDir temporary;
    QStringList opened;
    bool opens = true;
    AppUpdateService service;
    AppUpdateDownloadService files{backend.connected, "macos-x64", temporary.path(),
                                   [this](QString file) { return open(file); }};
    AppUpdateDownloadController download{files, dialogs};
    AppUpdateController check;
  };

  static qsizetype manifestsAsked(const SandboxBackend &sandbox) {
    const auto requests = sandbox.requests();
    return std::ranges::count_if(requests, [](const Json &request) { return request["path"] == "/tarsilupdate.json"; });
  }

 private slots:
  void findsTheNewVersionWhereverItCanBeHad() {
    const SandboxBackend sandbox;
    struct Case {
      Json answers;
      CheckStatus status;
      const char *version = "1.0.0+1";
    };
    const char *first = "a /tarsilupdate.json", *second = "b /tarsilupdate.json", *both = "/tarsilupdate.json";
    const Case cases[] = {
        {Json::object(), CheckStatus::available},
        {Json::object(), CheckStatus::upToDate, "99.0.0+7"},
        {{{first, {{"status", 404}}}}, CheckStatus::available},
        {{{first, {{"drop", "before"}}}}, CheckStatus::available},
        {{{first, Json::array({{{"status", 503}}})}, {second, {{"status", 404}}}}, CheckStatus::available},  // recovers
        {{{first, {{"tamper", "ciphertext"}}}, {second, {{"status", 503}}}}, CheckStatus::failed},
        {{{both, {{"body", {{"Authentication", "Tarsil"}, {"format", "tarsil-update"}, {"schemaVersion", 1}}}}}},
         CheckStatus::failed}};
    for (const Case &row : cases) {
      Program program(sandbox, row.answers, row.version);
      resultOf(program.check.check(true));
      QVERIFY2(program.check.status() == row.status, row.answers.dump().c_str());
      QCOMPARE(program.check.newVersion(), row.status == CheckStatus::available ? "99.0.0" : "");
    }
  }

  void asksNoMoreOftenThanNeeded() {
    const SandboxBackend sandbox;
    Program program(sandbox);
    program.foreground.setWindowActive(false);
    const auto waiting = program.check.check();
    QTest::qWait(50);
    QCOMPARE(manifestsAsked(sandbox), 0);
    program.foreground.setNetworkAvailable(true);  // both at once, as when the program starts
    program.foreground.setWindowActive(true);
    QTRY_VERIFY(program.check.status() == CheckStatus::available);
    resultOf(program.check.check());
    QCOMPARE(manifestsAsked(sandbox), 1);
    program.now += 11min;
    resultOf(program.check.check());
    QCOMPARE(manifestsAsked(sandbox), 2);

    // A failure keeps what was known, and is repeated for a while.
    sandbox.change({{"answers", {{"/tarsilupdate.json", {{"status", 404}}}}}});
    program.now += 11min;
    resultOf(program.check.check());
    resultOf(program.check.check());
    QCOMPARE(manifestsAsked(sandbox), 4);  // one at each host
    QVERIFY(program.check.status() == CheckStatus::failed);
    QCOMPARE(program.check.newVersion(), "99.0.0");
  }

  void opensOnlyWhatTheOperatorPublished() {
    const SandboxBackend sandbox;
    const char *package = "/files/Tarsil-99.0.0.pkg";
    struct Case {
      Json action;
      Status status;
      const char *text;
    };
    const Case cases[] = {{{{"seconds", 0}}, Status::ready, "appUpdateDownloadReady"},
                          {{{"body", "something else"}}, Status::failed, "appUpdateChecksumMismatch"},
                          {{{"cut", 100000}}, Status::failed, "appUpdateDownloadFailed"},
                          {{{"status", 404}}, Status::failed, "appUpdateDownloadFailed"},
                          {{{"body", ""}}, Status::failed, "appUpdateDownloadFailed"}};
    for (const Case &row : cases) {
      Program program(sandbox, {{package, row.action}});
      QVERIFY2(program.downloaded() == row.status, row.action.dump().c_str());
      QCOMPARE(program.download.statusText(), row.text);
      QCOMPARE(program.left().size(), row.status == Status::ready);
    }
  }

  void givesTheInstallerBackToWhoClosedIt() {
    const SandboxBackend sandbox;
    Program program(sandbox);
    QVERIFY(program.downloaded() == Status::ready);
    program.opens = false;
    QVERIFY(program.installed() == Status::failed);
    QCOMPARE(program.download.statusText(), "appUpdateInstallerOpenFailed");
    program.opens = true;
    program.download.retry();
    QTRY_COMPARE(program.download.statusText(), "appUpdateInstallerOpened");
    QVERIFY(!program.download.isInstallable());
    QCOMPARE(program.downloaded(), Status::ready);  // the same file
    QVERIFY(program.installed() == Status::ready);
    QCOMPARE(program.opened.size(), 3);

    QFile file(program.opened[0]);
    QVERIFY(file.open(QFile::ReadWrite) && file.seek(1000) && file.write("!"));
    file.close();
    program.download.start(program.offer());
    QVERIFY(program.installed() == Status::failed);
    QCOMPARE(program.download.statusText(), "appUpdateChecksumMismatch");
    QCOMPARE(program.opened.size(), 3);
    QVERIFY(program.left().isEmpty());
  }

  void leavesNothingBehind() {
    const SandboxBackend sandbox;
    Program program(sandbox, {{"/files/Tarsil-99.0.0.pkg", {{"seconds", 60}}}});
    program.download.start(program.offer());
    QTRY_VERIFY(program.download.fraction() > 0);
    program.download.cancel();
    QTRY_VERIFY(program.download.status() == Status::cancelled);
    QVERIFY(program.left().isEmpty());

    // What a killed run left goes with the next start; what an installer may still read stays for a day.
    const QDir root(program.temporary.filePath("tarsil-app-updates"));
    for (const char *directory : {"download-broken", "download-opened", "other"}) root.mkpath(directory);
    replaceFile(root.filePath("download-broken/Tarsil.pkg.part"), "half");
    program.files.removeLeftovers();
    QCOMPARE(program.left(), QStringList({"download-opened", "other"}));
  }

  void refusesPackagesForOthers() {
    const QString digest(64, 'A');
    const UpdatePackageInfo good{"macos-x64", "2.0", QUrl("https://a.test/Tarsil.PKG"), {}, {}, digest};
    QCOMPARE(validatedPackageSha256(good), digest.toLower());
    QCOMPARE(validatedPackageExtension(good, "macos-x64"), ".pkg");
    QVERIFY_THROWS_EXCEPTION(AppUpdateDownloadException, validatedPackageExtension(good, "macos-arm64"));
    for (const char *address : {"http://a.test/a.pkg", "https://me@a.test/a.pkg", "https://a.test/a.dmg",
                                "https://a.test/a.pkg.zip", "https:///a.pkg"}) {
      UpdatePackageInfo bad = good;
      bad.downloadUrl = QUrl(address);
      QVERIFY_THROWS_EXCEPTION(AppUpdateDownloadException, validatedPackageExtension(bad, "macos-x64"));
    }
    for (const QString &text : {QString(), digest.mid(1), digest.mid(1) + 'g'}) {
      UpdatePackageInfo bad = good;
      bad.sha256 = text;
      QVERIFY_THROWS_EXCEPTION(AppUpdateDownloadException, validatedPackageSha256(bad));
    }
  }

  void asksTheUserWhatHeWants() {
    const SandboxBackend sandbox;
    Program program(sandbox);
    TestWindow view;
    view.engine.rootContext()->setContextProperty("asker", &program.dialogs);
    view.show("DialogHost { dialogs: asker }");

    detach(program.check.checkAppUpdate(false));
    view.click("app-update-ignore");
    QTRY_VERIFY(!view.item("app-update-dialog"));
    resultOf(program.check.checkAppUpdate(false));  // isn't asked again
    QVERIFY(!view.item("app-update-dialog"));

    program.check.checkByUser();
    view.click("app-update-confirm");
    QTRY_VERIFY(view.item("app-update-install") && view.item("app-update-install")->isVisible());
    view.click("app-update-install");
    QTRY_COMPARE(program.opened.size(), 1);
    view.click("app-update-download-close");

    sandbox.change({{"answers", {{"/tarsilupdate.json", {{"status", 404}}}}}});
    program.check.checkByUser();
    view.click("dialog-confirm");
    QVERIFY(program.check.status() == CheckStatus::failed);
  }
};

QTEST_MAIN(AppUpdateTest)
#include "app_update_test.moc"

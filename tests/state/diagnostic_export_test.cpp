#include "diagnostic_export.h"
#include "app_state.h"

#include <QFloat16>
#include <QTest>
#include <filesystem>

#include "program_home.h"
#include "records/settings.h"

static QCoro::Task<std::optional<QString>> choose(std::optional<QString> path) { co_return path; }

class DiagnosticExportTest : public QObject {
  Q_OBJECT
 private slots:
  void gathersWhatHelpsWithoutSecrets() {
    const ProgramHome home;
    AppState state({.currentProfileId = 1, .patchClashConfig = {.mixedPort = 8080}});
    state.logsProvider.set(BoundedList<Log>(9, {{LogLevel::warning, "token=geheim", "2026-01-02 03:04:05"},
                                                {LogLevel::info, "[DIAG] startup.ready {}", "2026-01-02 03:04:06"}}));
    QString suggestedName;
    const auto choosePath = [&](const QString &name, const QString &) {
      suggestedName = name;
      return choose(home.file("saved.log"));
    };
    const DiagnosticExport diagnostics(state, home.paths(), choosePath, [] {
      return Json{{"password", "geheim"}, {"stage", "dns"}};
    });

    QVERIFY(resultOf(diagnostics.exportDiagnostics()));

    QCOMPARE(suggestedName, "Tarsil_" + QDate::currentDate().toString(Qt::ISODate) + ".log");
    const QByteArray text = home.content("saved.log");
    QVERIFY(!text.contains("geheim"));
    const QByteArrayList lines = text.split('\n');
    const Json snapshot = parseJson(lines[1]);
    QCOMPARE(snapshot["mixed_port"], 8080);
    QCOMPARE(snapshot["has_current_profile"], true);
    QCOMPARE(snapshot["latest_network_diagnostic"]["stage"], "dns");
    QCOMPARE(lines[3], "# Diagnostic events");
    QVERIFY(text.contains("diagnostic.export.requested"));
    QVERIFY(text.endsWith(
        "\n\n# Runtime logs\n"
        "{\"timestamp\":\"2026-01-02 03:04:05\",\"level\":\"warning\",\"payload\":\"token=<redacted>\"}\n"
        "{\"timestamp\":\"2026-01-02 03:04:06\",\"level\":\"info\",\"payload\":\"[DIAG] startup.ready {}\"}\n"));
  }

  // On a Mac the program may not make another one in the folder.
  void theChosenFileItselfIsWritten() {
    const ProgramHome home;
    replaceFile(home.file("saved.log"), "of yesterday");
    std::filesystem::create_hard_link(home.file("saved.log").toStdString(), home.file("same").toStdString());
    const AppState state;
    const DiagnosticExport diagnostics(
        state, home.paths(), [&](const QString &, const QString &) { return choose(home.file("saved.log")); },
        [] { return Json(); });
    QVERIFY(resultOf(diagnostics.exportDiagnostics()));
    QVERIFY(home.content("same").startsWith("# Tarsil diagnostic snapshot"));
  }

  void withoutAPlaceNothingIsWritten() {
    const ProgramHome home;
    const AppState state;
    const DiagnosticExport diagnostics(
        state, home.paths(), [](const QString &, const QString &) { return choose({}); }, [] { return Json(); });
    QVERIFY(!resultOf(diagnostics.exportDiagnostics()));
    QVERIFY(QDir(home.file("")).isEmpty());
  }
};
QTEST_GUILESS_MAIN(DiagnosticExportTest)
#include "diagnostic_export_test.moc"

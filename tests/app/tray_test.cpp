#include <QClipboard>
#include <QGuiApplication>
#include <QTest>

#include "../state/program_start.h"
#include "app_state.h"
#include "message_catalog.h"
#include "system_action_notifier.h"
#include "toast_host.h"
#include "tray_icon.h"

// The program as the tray menu sees it.
class Tray {
 public:
  Tray() { QCoreApplication::installTranslator(&m_texts); }

  // A line for each entry: "[x] Rule", and what stands behind it in braces.
  QStringList lines() const { return linesOf(menu.items()); }
  void choose(const QString &label) const {
    for (const TrayItem &item : menu.items()) {
      if (item.label == label) return item.action();
      for (const TrayItem &behind : item.items)
        if (behind.label == label) return behind.action();
    }
    QFAIL(qPrintable("no entry " + label));
  }
  void connect(bool connected) { state.runTimeProvider.set(connected ? std::optional<qint64>(0) : std::nullopt); }

  ProgramHome home;
  ProgramStart start{home};
  AppState state{start.load()};
  bool startsAtLogin = false;
  bool refuses = false;
  SystemActionNotifier system{state,
                              start.store,
                              {.isEnabled = [this] { return startsAtLogin; },
                               .setEnabled =
                                   [this](bool enabled) {
                                     if (refuses) throw std::runtime_error("refused");
                                     startsAtLogin = enabled;
                                   }}};
  ToastHost toasts;
  QStringList asked;
  QString refusedGroup;
  RemoteControl program{
      .toggleConnection = [this] { connect(!state.isStartProvider.read()); },
      .switchMode =
          [this](Mode mode) {
            state.patchClashConfigProvider.update([&](PatchClashConfig &core) { core.mode = mode; });
          },
      .selectProxy = [this](const QString &group, const QString &proxy) { asked.append(group + " > " + proxy); },
      .isChoiceRefused = [this](const QString &group) { return group == refusedGroup; }};
  TrayMenu menu{state, system, toasts, program};

 private:
  static QStringList linesOf(const QList<TrayItem> &items) {
    QStringList lines;
    for (const TrayItem &item : items) {
      const QString tick = item.checked ? (*item.checked ? "[x] " : "[ ] ") : "";
      lines.append(tick + item.label + (item.items.isEmpty() ? "" : " {" + linesOf(item.items).join(", ") + "}"));
    }
    return lines;
  }

  MessageCatalog m_texts{"en"};
};

class TrayTest : public QObject {
  Q_OBJECT

  static Group group(const QString &name, const QStringList &members, const QString &now) {
    Group group{.now = now, .name = name};
    for (const QString &member : members) group.all.append({.name = member, .type = "Shadowsocks"});
    return group;
  }

 private slots:
  void theMenuShowsWhatIs() {
    Tray tray;
    QCOMPARE(tray.lines(),
             QStringList({"Show", "Start", "[x] Speed statistics", "", "[x] Rule", "[ ] Global", "[ ] Direct", "",
                          "[ ] Launch at startup", "Copying environment variables", "", "Exit"}));

    tray.state.connectionPendingProvider.set(true);
    QCOMPARE(tray.lines()[1], "Stop");  // as the button in the window
    tray.state.connectionPendingProvider.set(false);

    tray.state.groupsProvider.set({group("Auto & more", {"Tokyo", "Oslo"}, "Oslo")});
    for (int i = 0; i < 7; ++i) {
      tray.choose(i % 2 ? "Stop" : "Start");
      tray.choose(i % 2 ? "Global" : "Rule");
      tray.choose("Speed statistics");
    }
    tray.choose("System proxy");
    QCOMPARE(tray.lines().mid(1, 12),
             QStringList(
                 {"Stop", "[ ] Speed statistics", "", "[x] Rule", "[ ] Global", "[ ] Direct", "",
                  "Auto & more {[ ] Tokyo, [x] Oslo}", "", "[ ] TUN",
                  tray.state.networkSettingProvider.read().systemProxy ? "[x] System proxy" : "[ ] System proxy", ""}));
    tray.choose("Tokyo");
    QCOMPARE(tray.asked, QStringList("Auto & more > Tokyo"));
  }

  void theNodeInUseIsTicked() {
    Tray tray;
    tray.state.profilesProvider.set({{.id = 1, .selectedMap = {{"Nodes", "Tokyo"}}}});
    tray.state.currentProfileIdProvider.set(1);
    tray.state.groupsProvider.set({group("Nodes", {"Tokyo", "Oslo"}, "Oslo")});
    QVERIFY(tray.lines().contains("Nodes {[x] Tokyo, [ ] Oslo}"));
    tray.refusedGroup = "Nodes";
    QVERIFY(tray.lines().contains("Nodes {[ ] Tokyo, [x] Oslo}"));
  }

  void launchAtLoginFollowsTheSystem() {
    Tray tray;
    tray.startsAtLogin = true;  // set elsewhere meanwhile
    tray.choose("Launch at startup");
    QTRY_VERIFY(!tray.startsAtLogin);
    QVERIFY(tray.lines().contains("[ ] Launch at startup"));

    tray.refuses = true;
    tray.choose("Launch at startup");
    QTRY_COMPARE(tray.toasts.current().toMap().value("message").toString(), qtTrId("autoLaunchFailed"));
    QVERIFY(tray.lines().contains("[ ] Launch at startup"));
  }

  void theCommandForATerminalNamesThePort() {
    Tray tray;
    tray.state.patchClashConfigProvider.update([](PatchClashConfig &core) { core.mixedPort = 7890; });
    tray.choose("Copying environment variables");
    QCOMPARE(QGuiApplication::clipboard()->text(), "export all_proxy=http://127.0.0.1:7890");
  }

  void speedsAreShort() {
    QCOMPARE(traySpeedText({.up = 1048575, .down = 0}), "1024 KB/s\n0 B/s");
    QCOMPARE(traySpeedText({.up = 1536, .down = 2097152}), "2 KB/s\n2 MB/s");
    QCOMPARE(traySpeedText({.up = 1023, .down = 5e15}), "1023 B/s\n4547 TB/s");
  }
};
QTEST_MAIN(TrayTest)
#include "tray_test.moc"

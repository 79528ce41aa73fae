/*
 * Drives the chain proxy dialog as a user would, with clicks and keys in a test window, and checks
 * what follows in the settings, the connection and the files on disk. Controllers joins the
 * dialog's controller to the program of NodesProgram, and Page adds the window on top. Most tests
 * add the proxy "Office" through the form first; those about failures then change how the core
 * answers before switching it on.
 */
#include <QDirIterator>

#include "../proxies/nodes_program.h"
#include "../widgets/test_window.h"
#include "chain_proxy_dialog_controller.h"
#include "config_saver.h"
#include "dialogs.h"
#include "records/settings.h"

class ChainProxyTest : public QObject {
  Q_OBJECT

  // It outlives the window.
  struct Controllers : NodesProgram {
    mutable ChainProxyDialogController tools{{state, api, connection, proxies}, dialogs, toasts};
    // store has to come before saver, which is built from it.
    PreferenceStore store{preferences, secrets, {}};
    ConfigSaver saver{state, store};
  };

  // Bases are built in the order listed and destroyed in reverse, so Controllers must stay in
  // front of TestWindow.
  struct Page : Controllers, TestWindow {
    Page() {
      // The QML loaded by show() refers to asker, so the name has to be set before.
      engine.rootContext()->setContextProperty("asker", &dialogs);
      show("DialogHost { dialogs: asker }");
      tools.openChainProxyDialog();
    }

    void fill(const QList<std::pair<QString, QString>> &fields) {
      for (const auto &[field, text] : fields) {
        click("chain-proxy-" + field);
        // Selecting everything first makes the typed text replace what the field held. Fields that
        // aren't listed keep their content, which lets a test correct a rejected form step by
        // step.
        press(Qt::Key_A, Qt::ControlModifier);
        type(text);
      }
      click("dialog-confirm");
    }
    void addOffice() {
      click("chain-proxy-add");
      fill({{"name", "Office"}, {"server", "own.test"}, {"port", "1080"}, {"password", " open sesame"}});
      // The row appears only after the form was accepted, so callers can use its buttons straight
      // away.
      QTRY_VERIFY(item("chain-proxy-toggle-Office"));
    }

    // The files that hold the text, below the program's own folder.
    QStringList filesWith(const QByteArray &text) const {
      // Hidden files are searched as well, and a file that can't be read counts as not holding the
      // text.
      QStringList found;
      QDirIterator files(core.paths.homeDirectoryPath(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
      while (files.hasNext())
        if (readFile(files.next()).value_or("").contains(text)) found.append(files.filePath());
      return found;
    }
  };

 private slots:
  void aPersonSendsHisTrafficThroughHisOwnProxy() {
    Page page;
    resultOf(page.connection.requestConnection(true));
    page.addOffice();
    page.click("chain-proxy-toggle-Office");
    QTRY_COMPARE(page.toast(), qtTrId("chainProxyEnabled"));
    QCOMPARE(page.exit(), chainProxyName);
    QTRY_VERIFY(page.textOf("chain-proxy-status").endsWith("Office"));
    for (const char *locked : {"chain-proxy-add", "chain-proxy-edit-Office", "chain-proxy-delete-Office"})
      QVERIFY(!page.item(locked)->isEnabled());

    // Writes the settings now, so that the search below sees the saved files too. The password may
    // stand only in the core's configuration, which needs it to reach the proxy.
    resultOf(page.saver.flush());
    QCOMPARE(page.filesWith("open sesame"), QStringList(page.core.paths.coreConfigFilePath()));
    // In QFile's permissions 0x77 covers the bits of the group and of others, none of which may be
    // set.
    QCOMPARE(QFile::permissions(page.core.paths.coreConfigFilePath()) & 0x77, QFile::Permissions());
    // The saved settings lack the password, so withPasswords has to put it back, leading space
    // included.
    QCOMPARE(resultOf(page.store.withPasswords(fromJson<Config>(*page.store.readConfigMap())))
                 .appSettingProps.chainProxies[0]
                 .password,
             " open sesame");

    page.click("chain-proxy-toggle-Office");
    // Editing and deleting are locked while the proxy is in use, so the test waits for the
    // switch-off to finish before it deletes.
    QTRY_VERIFY(page.tools.editable());
    QCOMPARE(page.exit(), "Tokyo");
    QCOMPARE(page.filesWith("open sesame"), QStringList());
    page.click("chain-proxy-delete-Office");
    page.click("dialog-confirm");
    QTRY_VERIFY(page.state.appSettingProvider.read().chainProxies.isEmpty());
  }

  void oneThatDoesNotWorkIsSwitchedOff_data() {
    QTest::addColumn<QByteArray>("switches");
    QTest::addColumn<QString>("text");
    // The core accepts this configuration, but the delay of -1 marks the proxy's node as
    // unreachable.
    QTest::newRow("unreachable") << QByteArray("{\"nodes\":{\"" + chainProxyName.toUtf8() + "\":-1}}")
                                 << "chainProxyDesktopConnectivityFailed";
    // A list is used up call by call: one "no" refuses the new configuration, and the return to
    // the former one succeeds. With two, that return fails once as well, but a later attempt gets
    // through.
    QTest::newRow("refused") << QByteArray(R"({"answers":{"setupConfig":["no"]}})") << "chainProxyApplyFailed";
    QTest::newRow("refused, and the former too")
        << QByteArray(R"({"answers":{"setupConfig":["no","no"]}})") << "chainProxyApplyFailed";
    // A plain "no" instead of a list refuses each call, so no way back is left.
    QTest::newRow("for good") << QByteArray(R"({"answers":{"setupConfig":"no"}})") << "chainProxyRollbackFailed";
  }
  void oneThatDoesNotWorkIsSwitchedOff() {
    QFETCH(QByteArray, switches);
    QFETCH(QString, text);
    Page page;
    resultOf(page.connection.requestConnection(true));
    page.addOffice();
    // Set only after connecting and adding the proxy, so that their own calls don't use up the
    // prepared answers.
    page.switchCore(parseJson(switches));
    page.click("chain-proxy-toggle-Office");
    QTRY_COMPARE_WITH_TIMEOUT(page.toast(), qtTrId(text.toUtf8().constData()), 15000);
    QCOMPARE(page.tools.activeName(), "");
    // The core takes no configuration any more, so there is no restored connection to check.
    if (text == "chainProxyRollbackFailed") return;
    QCOMPARE(page.shown(), "connected");
    QVERIFY(page.state.networkSettingProvider.read().systemProxy);
    QCOMPARE(page.exit(), "Tokyo");
  }

  // A connection that his proxy has cost is made again, but not for who has ended it himself meanwhile.
  void whoDisconnectsMeanwhileStaysDisconnected() {
    Controllers it;
    resultOf(it.connection.requestConnection(true));
    it.state.appSettingProvider.update([](AppSettingProps &settings) {
      settings.chainProxies = {{.name = "Office", .server = "own.test", .port = 1080}};
    });
    const auto asked = it.core.calls().count("setupConfig");
    // The delay keeps the first setupConfig open long enough for the user to disconnect during it.
    // The refusals then lead into the recovery that would otherwise connect again.
    it.switchCore({{"answers", {{"setupConfig", {"no", "no", "no"}}}}, {"delays", {{"setupConfig", {300}}}}});
    it.tools.setChainProxyActive("Office", true);
    // The count must rise first, or the disconnection could come before the switch has begun.
    QTRY_VERIFY(it.core.calls().count("setupConfig") > asked);
    resultOf(it.connection.requestConnection(false));
    QTRY_COMPARE_WITH_TIMEOUT(it.toast(), qtTrId("chainProxyApplyFailed"), 15000);
    QCOMPARE(it.shown(), "off");
  }

  void notInDirectMode() {
    Page page;
    page.addOffice();
    page.state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.mode = Mode::direct; });
    page.click("chain-proxy-toggle-Office");
    QTRY_COMPARE(page.toast(), qtTrId("chainProxyDirectModeUnsupported"));
    QCOMPARE(page.tools.activeName(), "");
  }

  void theKeyboardGoesOnWhereAProxyWasDeleted() {
    Page page;
    page.addOffice();
    page.item("chain-proxy-delete-Office")->forceActiveFocus();
    page.press(Qt::Key_Return);
    // Escape must not be sent before the dialog is there to take it. Cancelling gives the focus
    // back to the button that opened it.
    QTRY_VERIFY(page.item("dialog-cancel"));
    page.press(Qt::Key_Escape);
    QTRY_VERIFY(page.item("chain-proxy-delete-Office")->hasActiveFocus());
    page.press(Qt::Key_Return);
    page.click("dialog-confirm");
    // The button that had the focus vanishes with its row, so the focus has to move to one that
    // remains.
    QTRY_VERIFY(page.item("chain-proxy-add")->hasActiveFocus());
  }

  void theFormTellsWhatIsWrong() {
    Page page;
    page.addOffice();
    page.click("chain-proxy-add");
    // 65536 is one above the highest port, and the server is left empty.
    page.fill({{"name", " oFFice "}, {"port", "65536"}});
    QCOMPARE(page.item("chain-proxy-server")->property("shownError"), qtTrId("requiredField"));
    QCOMPARE(page.item("chain-proxy-port")->property("shownError"), qtTrId("invalidPort"));
    // The name from the first attempt is still in its field. Trimmed and compared without regard
    // to case, " oFFice " clashes with "Office".
    page.fill({{"server", "b.test"}, {"port", " 8080 "}});
    QTRY_COMPARE(page.item("chain-proxy-problem")->property("text"), qtTrId("proxyNameDuplicate"));
    page.fill({{"name", "Home"}});
    QTRY_VERIFY(page.item("chain-proxy-edit-Home"));

    page.click("chain-proxy-edit-Office");
    // Only the username is touched. It is trimmed on saving, whereas the password keeps its
    // leading space, and the edited entry stays first in the list.
    page.fill({{"username", " me "}});
    QTRY_COMPARE(page.state.appSettingProvider.read().chainProxies[0].username, "me");
    const ChainProxyConfig office = page.state.appSettingProvider.read().chainProxies[0];
    QCOMPARE(office.password, " open sesame");
    QCOMPARE(page.state.appSettingProvider.read().chainProxies[1].port, 8080);
  }
};
QTEST_MAIN(ChainProxyTest)
#include "chain_proxy_test.moc"

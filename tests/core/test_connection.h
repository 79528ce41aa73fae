#pragma once

#include <QNetworkProxy>
#include <QNetworkReply>

#include "../foundation/free_port.h"
#include "../foundation/test_server.h"
#include "connection.h"
#include "core_control.h"
#include "core_groups.h"
#include "core_inputs.h"
#include "profile_list.h"
#include "proxy_groups.h"
#include "records/settings.h"
#include "sandbox_core.h"

using namespace std::chrono_literals;

inline const QByteArray profileText = R"(
proxies: [{name: Tokyo, type: ss, server: a.test, port: 1}, {name: Oslo, type: ss, server: b.test, port: 1}]
proxy-groups: [{name: Nodes, type: select, proxies: [Tokyo, Oslo]}]
rules: ["MATCH,Nodes"]
)";

// The program's connection with the sandbox's core at its end, and a page on the net behind it.
class TestConnection {
 public:
  explicit TestConnection(const QByteArray &profile = profileText) {
    replaceFile(core.paths.profileConfigPath(7), profile);
    state.initProvider.set(true);
    state.profilesProvider.set({{.id = 7, .label = "Test"}});
    useAnotherPort();
    QObject::connect(&connection, &SetupActionController::connectionFailed, [this](const auto &failure, int) {
      failures.append(jsonToText(coreFailureFields(failure)["error"]));
    });
    QObject::connect(&core.host, &CoreProcessHost::sessionFailed,
                     [this] { state.coreStatusProvider.set(CoreStatus::disconnected); });
    resultOf(control.start());
  }

  // What a browser gets through the program.
  QByteArray load(int port) {
    QNetworkAccessManager browser;
    browser.setProxy(QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", port));
    QNetworkReply *reply = browser.get(QNetworkRequest(m_page.url()));
    if (!QTest::qWaitFor([reply] { return reply->isFinished(); }, 5000)) return "silence";
    return reply->readAll();
  }
  QByteArray load() { return load(port()); }
  int port() const { return state.patchClashConfigProvider.read().mixedPort; }
  void useAnotherPort() {
    state.patchClashConfigProvider.update([](PatchClashConfig &settings) { settings.mixedPort = freePort(); });
  }

  // The user allows it; the core has the right from its next start on.
  QCoro::Task<bool> authorizeTun(bool requested) {
    if (!requested || state.authorizedTunEnableProvider.read() == TunAuthorizationState::authorized) co_return true;
    state.authorizedTunEnableProvider.set(TunAuthorizationState::authorized);
    replaceFile(
        core.file("mac.json"),
        dumpJson({{"privileged", Json::array({QDir::cleanPath(QDir().absoluteFilePath(core.host.executable()))})}}));
    co_return false;
  }

  QCoro::Task<bool> findProfile() {
    if (profileOfAccount) state.currentProfileIdProvider.set(profileOfAccount);
    co_return true;
  }

  // As the user sees it.
  QString shown() const {
    if (state.connectionPendingProvider.read()) return "connecting";
    return state.isStartProvider.read() ? "connected" : "off";
  }
  QCoro::Task<QString> diagnoseNetwork() { co_return QString(diagnosis); }

  QByteArray document() const { return readFile(core.paths.coreConfigFilePath()).value_or("none"); }
  QStringList nodes() {
    resultOf(groups.updateGroups());
    const Group *found = findGroupByName(state.groupsProvider.read(), "Nodes");
    QStringList names;
    for (const Proxy &node : found ? found->all : QList<Proxy>()) names.append(node.name);
    return names;
  }

 private:
  TestServer m_page{answerWith(200, "hello", "Connection: close\r\n")};

 public:
  SandboxCore core;
  const CoreApi api{core.host, core.client, core.paths, {.setup = 1s, .queued = 1s}};
  AppState state{Config{.currentProfileId = 7}};
  AppDatabase database{core.paths};
  ProfileList profiles{state, database};
  CoreActionController control{state, core.paths, api, {core.file("shipped"), CommandRunner(core.file("tools"))}, {}};
  CoreGroups groups{state, api};
  CoreInputs inputs{state, core.paths, OverrideScripts(core.paths), "http://test/204",
                    [this](qint64 id) { return api.getConfig(id); }};
  SetupActionController connection{{state,
                                    database,
                                    profiles,
                                    core.paths,
                                    api,
                                    control,
                                    groups,
                                    inputs,
                                    {.tellUser = [this](const QString &text) { told.append(text); },
                                     .findProfile = [this] { return findProfile(); },
                                     .findNode = [this]() -> QCoro::Task<bool> { co_return hasNode; },
                                     .authorizeTun = [this](bool requested, Wanted) { return authorizeTun(requested); },
                                     .diagnoseNetwork = [this] { return diagnoseNetwork(); },
                                     .testLatency = [this] { ++latencyTests; }}},
                                   {.stage = 3s, .settle = 1ms}};
  QStringList failures;
  QStringList told;
  std::optional<qint64> profileOfAccount;
  bool hasNode = true;
  QString diagnosis = "W-NET-OK";
  int latencyTests = 0;
};

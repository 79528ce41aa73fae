#pragma once

#include "../core/test_connection.h"
#include "../widgets/test_services.h"
#include "backend_controllers.h"
#include "backend_nodes.h"
#include "deployment.h"
#include "proxy_controller.h"

inline const QByteArray nestedProfile = R"(
proxies:
  - {name: Tokyo, type: ss, server: a.test, port: 1}
  - {name: Oslo, type: ss, server: b.test, port: 1}
  - {name: Rome, type: ss, server: c.test, port: 1}
proxy-groups:
  - {name: Nodes, type: select, proxies: [Tokyo, Europe, Fastest, Spread]}
  - {name: Europe, type: select, proxies: [Oslo, Rome]}
  - {name: Fastest, type: url-test, url: probe, proxies: [Tokyo, Oslo, Rome]}
  - {name: Spread, type: load-balance, url: probe, proxies: [Tokyo, Oslo]}
rules: ["MATCH,Nodes"]
)";

// The program's nodes, with the sandbox's core at their end.
struct NodesProgram : TestConnection, TestServices {
  explicit NodesProgram(const QByteArray &profile = nestedProfile)
      : TestConnection(profile), TestServices(state, core.paths) {
    QObject::connect(&core.client, &CoreRpcClient::eventReceived, [this](const CoreEvent &event) {
      if (event.type == CoreEventType::request) way = dumpJson(event.data["chains"]);
    });
    switchCore({{"nodes", {{"Tokyo", 10}, {"Oslo", 30}, {"Rome", -1}}}});
    resultOf(connection.applyConfiguration({}));
  }

  void switchCore(Json switches = Json::object()) const {
    switches["hosts"] = {{"page.test", "127.0.0.1:9"}};  // nobody answers there
    core.switchTo(dumpJson(switches));
  }

  void choose(const QString &group, const QString &node) {
    proxies.onNodeChosen(group, node);
    QTRY_COMPARE(inCore(group), node);
  }
  // The member that the core uses.
  QString inCore(const QString &group) {
    resultOf(groups.updateGroups());
    return findGroupByName(state.groupsProvider.read(), group)->now.value_or(QString());
  }
  Mode mode() const { return state.patchClashConfigProvider.read().mode; }

  // The node by which the traffic leaves now.
  QString exit() {
    way.clear();
    QNetworkAccessManager browser;
    browser.setProxy(QNetworkProxy(QNetworkProxy::HttpProxy, "127.0.0.1", port()));
    browser.get(QNetworkRequest(QUrl("http://page.test")));
    return QTest::qWaitFor([this] { return !way.isEmpty(); }) ? jsonToText(parseJson(way)[0]) : "none";
  }
  int latency(const QString &name) const { return state.delayOf(name).value_or(-2); }

  QByteArray way;
  BackendControllers backend{services, Deployment(), {}, {}};
  BackendNodes backendNodes{state, app, {backend.api, backend.gateway}};
  const ProxyController::Tools tools{state, profiles, api, groups, connection, backendNodes, toasts, foreground};
  ProxyController proxies{tools};
};

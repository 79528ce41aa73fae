#include "backend_nodes.h"

#include "app_log.h"
#include "failure_type.h"

using namespace std::chrono_literals;

BackendNodes::BackendNodes(const LiveState &state, const AppController &app, ServerNodeSource source, Clock now)
    : backendNodesProvider(std::make_shared<const ServerNodeList>()),
      isBackendNodeStatusAvailable([this, &state] {
        const bool isCurrent = backendNodesCurrentProvider.read();
        return !state.offlineModeProvider.read() && isCurrent;
      }),
      m_state(state),
      m_source(source),
      m_load({.freshFor = 30s, .now = now}) {
  connect(&app, &AppController::sessionEnding, this, [this] { m_load.reset(); });
  connect(&app, &AppController::accountEnding, this, [this] { publish({}, false); });
}

QCoro::Task<QList<ServerNode>> BackendNodes::loadBackendNodes(NodeLoadOptions options) {
  const auto session = m_state.sessionProvider.read();
  if (!session || (m_state.offlineModeProvider.read() && !options.allowOffline)) throw SupersededRequest();
  const auto load = [=, this](Wanted wanted) { return fetch(session, wanted); };
  co_return co_await m_load.run(load, options.stillWanted, options.force);
}

QCoro::Task<QList<ServerNode>> BackendNodes::fetch(std::shared_ptr<const SignedInSession> session, Wanted wanted) {
  const auto fetched = co_await whileWanted(wanted, outcomeOf(m_source.fetchServerNodes(session, wanted)));
  if (fetched.value)
    publish(*fetched.value, true);
  else
    backendNodesCurrentProvider.set(false);
  co_return fetched.get();
}

QCoro::Task<bool> BackendNodes::loadNodesForSession(NodeLoadOptions options) {
  const auto tell = [revision = m_state.sessionGenerationProvider.read()](const char *event, Json fields) {
    fields["session_revision"] = revision;
    diagEvent(event, fields);
  };
  tell("subscription.nodes.fetch.started", Json::object());
  try {
    const QList<ServerNode> nodes = co_await loadBackendNodes(options);
    tell("subscription.nodes.fetch.succeeded", {{"node_count", nodes.size()}});
    co_return true;
  } catch (const SupersededRequest &) {
    tell("subscription.nodes.fetch.discarded", Json::object());
  } catch (const std::exception &error) {
    tell("subscription.nodes.fetch.failed", {{"error_type", failureType(error)}, {"error", error.what()}});
    appLog(QStringLiteral("load XBoard nodes failed: ") + error.what(), LogLevel::warning);
  }
  co_return false;
}

std::optional<QList<ServerNode>> BackendNodes::knownNodes() const {
  const QList<ServerNode> &nodes = backendNodesProvider.read()->nodes();
  if (nodes.isEmpty() && !backendNodesCurrentProvider.read()) return {};
  return nodes;
}

void BackendNodes::publish(QList<ServerNode> nodes, bool isCurrent) {
  changeTogether([&] {
    backendNodesProvider.set(std::make_shared<const ServerNodeList>(std::move(nodes)));
    backendNodesCurrentProvider.set(isCurrent);
  });
}

XboardNodeDisplayStatus BackendNodes::statusOf(const QString &nodeName) const {
  if (!isBackendNodeStatusAvailable.read()) return XboardNodeDisplayStatus::unknown;
  return backendNodesProvider.read()->resolveNodeOnlineStatus(nodeName);
}

QStringList BackendNodes::tagsOf(const QString &nodeName) const {
  const ServerNode *node = backendNodesProvider.read()->findServerNodeForProxy(nodeName);
  return node ? node->tags : QStringList();
}

#pragma once

#include "app_controller.h"
#include "node_status.h"
#include "server_node_source.h"
#include "shared_task.h"

struct NodeLoadOptions {
  bool force = false;         // a list of the last 30 s won't do
  bool allowOffline = false;  // on the way back from offline mode
  Wanted stillWanted = {};
};

// The operator's own list of the account's nodes, by which the program tells which of them are up.
class BackendNodes : public QObject {
  Q_OBJECT
 public:
  BackendNodes(const LiveState &state, const AppController &app, ServerNodeSource source,
               Clock now = &std::chrono::system_clock::now);

  // All who ask share one request. Throws SupersededRequest if nobody is signed in, and as soon as the session ends.
  QCoro::Task<QList<ServerNode>> loadBackendNodes(NodeLoadOptions options = {});
  // The same for who only wants to know whether there is a new list; a failure goes to the log.
  QCoro::Task<bool> loadNodesForSession(NodeLoadOptions options = {});

  // Of a session that ended without the backend. They tell how a node counts and where it stands, not whether it's up.
  void useKeptNodes(QList<ServerNode> nodes) { publish(std::move(nodes), false); }
  // None if the list has never come for this account.
  std::optional<QList<ServerNode>> knownNodes() const;

  // Never null.
  Provider<std::shared_ptr<const ServerNodeList>> backendNodesProvider;
  Provider<bool> backendNodesCurrentProvider;  // false after a failed load
  Computed<bool> isBackendNodeStatusAvailable;

  XboardNodeDisplayStatus statusOf(const QString &nodeName) const;
  QStringList tagsOf(const QString &nodeName) const;

 private:
  QCoro::Task<QList<ServerNode>> fetch(std::shared_ptr<const SignedInSession> session, Wanted wanted);
  void publish(QList<ServerNode> nodes, bool isCurrent);

  const LiveState &m_state;
  ServerNodeSource m_source;
  SharedTask<QList<ServerNode>> m_load;
  Existence m_exists;
};

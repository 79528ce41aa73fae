#pragma once

#include <QVariant>
#include <memory>

#include "records/account.h"

enum class XboardNodeDisplayStatus { online, offline, unknown };

// For views, which ask whether a node is online: true, false, or undefined while nobody knows.
QVariant onlineForView(XboardNodeDisplayStatus status);

// A name as it is compared when it isn't the very same: "🇭🇰 Hong Kong-01" and "hong kong 01" are both "hongkong01".
QString normalisedNodeKey(const QString &name);

// The nodes that the backend lists, found by the names that the core has for them.
class ServerNodeList {
 public:
  explicit ServerNodeList(QList<ServerNode> nodes = {});

  const QList<ServerNode> &nodes() const { return m_nodes; }

  // None if there is no such node.
  const ServerNode *findServerNodeForProxy(const QString &name) const;
  // Unknown too if several nodes have the name.
  XboardNodeDisplayStatus resolveNodeOnlineStatus(const QString &name) const;

 private:
  using Places = QHash<QString, QList<qsizetype>>;

  QList<qsizetype> placesOf(const QString &name) const;

  QList<ServerNode> m_nodes;
  Places m_byName;
  Places m_byKey;
};

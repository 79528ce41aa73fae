#pragma once

#include <QQmlEngine>

#include "current_group.h"
#include "live_state.h"
#include "node_map.h"
#include "view_update.h"

class BackendNodes;

// What the node map of a page shows: the members of the current group that have a country, and where the user is.
class NodeMapController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(int nodeCount READ nodeCount NOTIFY changed)
  Q_PROPERTY(QVariant currentPlace READ currentPlace NOTIFY changed)  // the country of the node in use, or undefined
  Q_PROPERTY(QPointF user READ user NOTIFY changed)
  // { code, name, place }: where the name belongs, below the country's nodes.
  Q_PROPERTY(QVariantList countries READ countries NOTIFY countriesChanged)
  // The node of which the map tells more; see describe().
  Q_PROPERTY(QVariantMap opened READ opened NOTIFY openedChanged)

 public:
  // A page that tells where one can go shows groups too, and counts all nodes that the operator has; one that lists
  // nodes doesn't.
  enum class Members { nodes, all };

  NodeMapController(const AppState &state, const BackendNodes &backendNodes, const CurrentGroup &current,
                    PageLabel page, Members members);

  const QList<NodeMapEntry> &nodes() const { return m_nodes; }

  int nodeCount() const;
  const QString &currentNode() const { return m_currentNode; }
  const QString &currentCountry() const { return m_currentCountry; }
  QVariant currentPlace() const;
  const QVariantList &countries() const { return m_countries; }
  QPointF user() const;

  // { name, place, online, delay }; the last two are undefined while nobody knows. Empty if the node isn't on the map.
  Q_INVOKABLE QVariantMap describe(const QString &node) const;

  const QString &openedNode() const { return m_opened; }
  QVariantMap opened() const { return describe(m_opened); }
  // A second time closes it.
  Q_INVOKABLE void open(const QString &node);

 signals:
  void changed();
  void countriesChanged();
  void openedChanged();

 private:
  void update();
  const NodeMapEntry *find(const QString &node) const;  // null if it isn't on the map
  QList<NodeMapEntry> currentNodes() const;
  QVariantList countriesOf(const QList<NodeMapEntry> &nodes) const;

  const AppState &m_state;
  const BackendNodes &m_backendNodes;
  const CurrentGroup &m_current;
  const Members m_members;
  ViewUpdate m_update;

  QList<NodeMapEntry> m_nodes;
  QString m_currentNode;
  QString m_currentCountry;
  QVariantList m_countries;
  QString m_opened;
};

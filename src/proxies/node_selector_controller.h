#pragma once

#include <QQmlEngine>

#include "app_state.h"
#include "named_rows.h"
#include "proxies_controllers.h"
#include "waiting.h"

// The dialog in which the user looks at groups and nodes, tests them and takes one.
class NodeSelectorController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QAbstractItemModel *groups READ groups CONSTANT)  // name, type, node, selected
  Q_PROPERTY(QAbstractItemModel *nodes READ nodes CONSTANT)    // name, flag, delay, online, available, selected
  Q_PROPERTY(QStringList groupNames READ groupNames NOTIFY changed)
  Q_PROPERTY(QString groupName READ groupName NOTIFY changed)  // of the group whose nodes are shown
  Q_PROPERTY(int groupRow READ groupRow NOTIFY changed)
  Q_PROPERTY(int selectedRow READ selectedRow NOTIFY changed)  // of the node in use; -1 if it isn't shown
  Q_PROPERTY(QString query READ query WRITE setQuery NOTIFY changed)
  Q_PROPERTY(NodeSort sort READ sort WRITE setSort NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool testable READ testable NOTIFY changed)
  Q_PROPERTY(bool testing READ testing NOTIFY changed)
  Q_PROPERTY(bool refreshable READ refreshable NOTIFY changed)
  Q_PROPERTY(bool refreshing READ refreshing NOTIFY changed)

 public:
  enum class NodeSort { original, delayAscending, delayDescending, name };
  Q_ENUM(NodeSort)

  NodeSelectorController(const AppState &state, const BackendNodes &backendNodes, ProxyController &controller,
                         Dialogs &dialogs, ToastHost &toasts, const ProxiesSurroundings &surroundings);

  Q_INVOKABLE void openNodeSelectorDialog();

  Q_INVOKABLE void chooseGroup(const QString &name);
  Q_INVOKABLE void chooseNode(const QString &name);
  Q_INVOKABLE void testNode(const QString &name);
  Q_INVOKABLE void testGroup();
  Q_INVOKABLE void refreshNodes();

  QAbstractItemModel *groups() { return &m_groupRows; }
  QAbstractItemModel *nodes() { return &m_nodeRows; }
  const QStringList &groupNames() const { return m_groupRows.names(); }
  const QString &groupName() const { return m_group.name; }
  int groupRow() const { return int(groupNames().indexOf(m_group.name)); }
  int selectedRow() const;
  const QString &query() const { return m_query; }
  void setQuery(const QString &query);
  NodeSort sort() const { return m_sort; }
  void setSort(NodeSort sort);
  bool loading() const;
  bool testable() const;
  bool testing() const { return m_testing; }
  bool refreshable() const;
  bool refreshing() const { return m_refreshing; }

 signals:
  void changed();
  void groupShown();  // another one, or the first

 private:
  QCoro::Task<> showDialog();
  QCoro::Task<> runGroupTest();
  QCoro::Task<> runRefresh();

  void update();
  void orderNodes();
  QString usedMember(const Group &group) const;
  QString leafOf(const QString &name) const;
  QString testUrl() const { return m_group.testUrl.value_or(QString()); }

  const AppState &m_state;
  const BackendNodes &m_backendNodes;
  ProxyController &m_controller;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  const ProxiesSurroundings m_surroundings;

  bool m_shown = false;
  QList<Group> m_groups;
  Group m_group;
  QString m_chosenGroup;
  QString m_query;
  NodeSort m_sort = NodeSort::original;
  bool m_testing = false;
  bool m_refreshing = false;
  NamedRows m_groupRows;
  NamedRows m_nodeRows;
  QTimer m_soon;
  Existence m_exists;
};

// The nodes that fit the search, in the order that the user has chosen. By latency, nodes without one count as slowest.
QStringList orderedNodes(const QStringList &names, const QString &query, NodeSelectorController::NodeSort sort,
                         const std::function<std::optional<int>(const QString &)> &delayOf);

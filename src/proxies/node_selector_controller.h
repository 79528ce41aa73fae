#pragma once

#include "current_group.h"
#include "node_list_controller.h"

class Dialogs;

// The dialog in which the user looks at groups and nodes, tests them and takes one.
class NodeSelectorController : public NodeListController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QAbstractItemModel *groups READ groups CONSTANT)  // name, type, node, fixed, selected, carrier
  Q_PROPERTY(QString carrier READ carrier NOTIFY changed)      // the group that carries the traffic
  Q_PROPERTY(QStringList groupNames READ groupNames NOTIFY changed)
  Q_PROPERTY(QString groupName READ groupName NOTIFY changed)  // of the group whose nodes are shown
  Q_PROPERTY(int groupRow READ groupRow NOTIFY changed)
  Q_PROPERTY(QString query READ query WRITE setQuery NOTIFY changed)
  Q_PROPERTY(NodeSort sort READ sort WRITE setSort NOTIFY changed)

 public:
  enum class NodeSort { original, delayAscending, delayDescending, name };
  Q_ENUM(NodeSort)

  NodeSelectorController(const Tools &tools, const CurrentGroup &current, Dialogs &dialogs);

  Q_INVOKABLE void openNodeSelectorDialog();

  Q_INVOKABLE void chooseGroup(const QString &name);

  QAbstractItemModel *groups() { return &m_groupRows; }
  const QStringList &groupNames() const { return m_groupRows.names(); }
  const QString &groupName() const { return m_group.name; }
  QString carrier() const { return m_current.carrierProvider.read(); }
  int groupRow() const { return int(groupNames().indexOf(m_group.name)); }
  const QString &query() const { return m_query; }
  void setQuery(const QString &query);
  NodeSort sort() const { return m_sort; }
  void setSort(NodeSort sort);

 signals:
  void groupShown();  // another one, or the first

 private:
  bool isShown() const override { return m_shown; }
  void update() override;
  QCoro::Task<> showDialog();

  void orderNodes();

  const CurrentGroup &m_current;
  Dialogs &m_dialogs;

  bool m_shown = false;
  QList<Group> m_groups;
  QString m_chosenGroup;
  QString m_query;
  NodeSort m_sort = NodeSort::original;
  NamedRows m_groupRows;
};

// The nodes that fit the search, in the order that the user has chosen. By latency, nodes without one count as slowest.
QStringList orderedNodes(const QStringList &names, const QString &query, NodeSelectorController::NodeSort sort,
                         const std::function<std::optional<int>(const QString &)> &delayOf);

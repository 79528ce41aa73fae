#pragma once

#include <QElapsedTimer>
#include <QQmlEngine>

#include "busy_mark.h"
#include "named_rows.h"
#include "proxies_controllers.h"
#include "records/groups.h"
#include "view_update.h"

struct AppState;
class BackendNodes;
class ProxyController;
class ToastHost;

// The nodes of one group, in a view in which the user tests them, takes one, and asks the operator for the latest.
class NodeListController : public QObject {
  Q_OBJECT
  QML_ANONYMOUS
  // name, flag, delay, online, available, selected, fixed, and what the view adds
  Q_PROPERTY(QAbstractItemModel *nodes READ nodes CONSTANT)
  Q_PROPERTY(int selectedRow READ selectedRow NOTIFY changed)  // of the node in use; -1 if it isn't shown
  Q_PROPERTY(bool loading READ loading NOTIFY changed)         // there may soon be nodes
  Q_PROPERTY(bool direct READ direct NOTIFY changed)           // the mode uses no nodes
  Q_PROPERTY(bool testable READ testable NOTIFY changed)
  Q_PROPERTY(bool testing READ testing NOTIFY changed)
  Q_PROPERTY(bool refreshable READ refreshable NOTIFY changed)
  Q_PROPERTY(bool refreshing READ refreshing NOTIFY changed)

 public:
  struct Tools {
    const AppState &state;
    BackendNodes &backendNodes;
    ProxyController &controller;
    ToastHost &toasts;
    ProxiesSurroundings surroundings;
  };

  Q_INVOKABLE void chooseNode(const QString &name);
  Q_INVOKABLE void testNode(const QString &name);
  Q_INVOKABLE void testGroup();
  Q_INVOKABLE void refreshNodes();

  QAbstractItemModel *nodes() { return &m_nodeRows; }
  int selectedRow() const { return int(m_nodeRows.names().indexOf(nodeInUse())); }
  bool loading() const;
  bool direct() const;
  bool testable() const;
  bool testing() const { return m_testing; }
  bool refreshable() const;
  virtual bool refreshing() const { return m_refreshing; }

 signals:
  void changed();

 protected:
  NodeListController(Tools tools, QList<NamedRows::Role> more = {});

  virtual bool isShown() const = 0;
  // Takes the groups as they are now.
  virtual void update() = 0;

  QString usedMember(const Group &group) const;
  // Whether the group would choose by itself, had the user not fixed a member of it.
  bool isFixed(const Group &group) const;
  QString testUrl() const { return m_group.testUrl.value_or(QString()); }

  const Tools m_tools;
  const AppState &m_state;
  Group m_group;
  QStringList m_members;  // all that the view can show of the group, also while a search hides them
  NamedRows m_nodeRows;
  ViewUpdate m_update;
  Existence m_exists;

 private:
  QCoro::Task<> runGroupTest();
  QCoro::Task<> runRefresh();
  QList<NamedRows::Role> nodeRoles() const;
  QString nodeInUse() const;

  QString m_pressed;  // the node that was pressed last, and when
  QElapsedTimer m_sincePress;
  BusyMark m_testing{[this] { emit changed(); }};
  BusyMark m_refreshing{[this] { emit changed(); }};
  ViewUpdate m_latencies;
};

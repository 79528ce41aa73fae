#pragma once

#include "keyed_timers.h"
#include "provider.h"
#include "records/profiles.h"
#include "selection_paths.h"
#include "serial_task_queue.h"

struct AppState;
class BackendNodes;
class CoreApi;
class CoreGroups;
class ForegroundActionQueue;
class ProfileList;
class SetupActionController;
class ToastHost;

// Chooses nodes and tests them. A choice is kept in the profile at once and reaches the core a moment later.
class ProxyController : public QObject {
  Q_OBJECT
 public:
  struct Tools {
    AppState &state;
    ProfileList &profiles;
    const CoreApi &api;
    CoreGroups &groups;
    SetupActionController &connection;
    const BackendNodes &nodes;
    ToastHost &toasts;
    const ForegroundActionQueue &foreground;
  };
  explicit ProxyController(const Tools &tools);

  // What a press on a node does. The group becomes the current one; in an automatic group, a press on the node that is
  // fixed there lets the core choose again. The user is told if the group can't be chosen in.
  void onNodeChosen(const QString &groupName, const QString &nodeName);

  // Only the choice itself, as in the tray.
  void selectProxy(const QString &groupName, const QString &nodeName);

  // Tests the node that a name leads to; groups lead to one too. The result stands in `delayDataSourceProvider`, which
  // state.delayOf() reads. Never fails, and always ends. An empty test address is the user's own.
  QCoro::Task<> testProxyDelay(QString name, QString testUrl = {});
  // The same, but the former result stands until there is a new one. The first failure is tried again.
  QCoro::Task<> checkProxyDelay(QString name, QString testUrl = {});
  // Many nodes, sixteen at a time.
  QCoro::Task<> runGroupDelayTest(QStringList names, QString testUrl = {});

  // What a view tells of it: milliseconds, 0 while a test runs, below 0 after a failed one; undefined without a test.
  // Once the network is gone, what was measured on it holds no longer.
  QVariant latencyOf(const QString &name, const QString &testUrl) const;

  // Where the core has refused the latest choice, until the next one there or the next connection.
  Provider<QStringList> refusedGroupsProvider;
  // The members that the user chose, without those: there the core uses another one.
  Computed<SelectedMap> choicesProvider;
  // The node that a member of a group leads to in the end: itself, unless it is a group too.
  SelectedProxyState leafOf(const QString &name) const;

  // Whether the name leads to no node, or to one that the operator knows to be down. Such a node isn't tested.
  bool isNodeUnavailable(const QString &name) const;

  // After the core was given another node: lets open connections go on through it, and what is shown follow. They are
  // closed, or only begin anew where that is needed. The fields and the reason are for the event log. Tells whether it
  // worked.
  QCoro::Task<bool> refreshConnections(bool closeAll, Json fields, QString reason);

  // The latest work counts. A choice of nodes and each connecting or disconnecting raises both, so that slower work
  // sees that it has been overtaken.
  void bumpRefreshCounters(bool full = false);
  int refreshCounter() const { return m_refreshCounter; }
  int selectionGeneration() const { return m_selectionGeneration; }

  struct Selection {
    QString node;
    int generation = 0;
  };
  // By group, what was chosen last since the program started.
  const QHash<QString, Selection> &lastSelections() const { return m_lastSelections; }
  bool hasChosenSince(int generation) const;  // in any group

  // For what changes the members of the core's groups. Its tasks may wait for the connection's queues.
  SerialTaskQueue queue;

 signals:
  void networkChanged();  // and with it what latencyOf() tells

 private:
  void changeProfile(const std::function<void(Profile &)> &change);
  QCoro::Task<> store(Profile profile);
  void changeProxy(const QString &groupName, const QString &nodeName);
  QCoro::Task<> sendSelections(int generation);
  QCoro::Task<> applySelection(QString groupName, QString nodeName);
  void tellRefusal(const QString &groupName);
  Delay testOf(const QString &name, const QString &testUrl) const;
  QCoro::Task<> changeProxyOnCore(QString groupName, QString nodeName);
  bool isChained(const QString &groupName) const;
  bool isForOtherTraffic(const QString &groupName) const;

  const Tools m_tools;
  AppState &m_state;

  int m_refreshCounter = 0;
  int m_selectionGeneration = 0;
  QHash<QString, Selection> m_lastSelections;
  QStringList m_waiting;  // groups whose choice hasn't been sent yet, the latest last
  Debouncer<> m_later;
  Existence m_exists;
};

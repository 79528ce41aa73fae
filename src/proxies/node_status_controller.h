#pragma once

#include "auto_refresh_page_state.h"
#include "current_group.h"
#include "node_list_controller.h"
#include "node_status.h"

class NodeMapController;

// The page of nodes: those of the current group, and how many of them the operator has up. It asks him for his list
// whenever it comes into view.
class NodeStatusController : public NodeListController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("node_map_controller.h")
  // The nodes also have: tags, rate
  Q_PROPERTY(NodeMapController *map READ map CONSTANT)
  Q_PROPERTY(QString groupName READ groupName NOTIFY changed)
  Q_PROPERTY(int nodeCount READ nodeCount NOTIFY changed)
  Q_PROPERTY(int regionCount READ regionCount NOTIFY changed)         // 0 while nobody knows
  Q_PROPERTY(QVariant availability READ availability NOTIFY changed)  // in percent; undefined while nobody knows

 public:
  NodeStatusController(const Tools &tools, const CurrentGroup &current, NodeMapController &map,
                       const Services &services);

  NodeMapController *map() const { return &m_map; }
  const QString &groupName() const { return m_group.name; }
  int nodeCount() const { return int(m_members.size()); }
  int regionCount() const { return m_regionCount; }
  QVariant availability() const { return m_availability ? QVariant(*m_availability) : QVariant(); }
  bool refreshing() const override { return m_loading || NodeListController::refreshing(); }

 private:
  bool isShown() const override;
  void update() override;
  QCoro::Task<> load(Wanted wanted);
  QStringList tagsOf(const QString &name) const;

  const CurrentGroup &m_current;
  NodeMapController &m_map;

  int m_regionCount = 0;
  std::optional<int> m_availability;
  bool m_wasRefreshing = false;
  BusyMark m_loading{[this] { emit changed(); }};
  AutoRefreshPageState m_page;
};

// "1.5x", or "--" for none.
QString nodeRateText(std::optional<double> rate);

// The percentage of nodes that are up. None without nodes, as in direct mode, and if the operator has told nothing
// about any of them.
std::optional<int> availabilityOf(const QList<XboardNodeDisplayStatus> &nodes);

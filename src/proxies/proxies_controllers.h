#pragma once

#include <QCoroTask>
#include <QQmlEngine>
#include <functional>
#include <memory>

class BackendControllers;
class BackendNodes;
class CoreControllers;
class LoginRouting;
class ModeSwitch;
class NodeMapController;
class NodeSelectorController;
class NodeStatusController;
class ProfileList;
class ProxyController;
struct CurrentGroup;
struct Services;

// What the nodes' pages need of folders that stand below them.
struct ProxiesSurroundings {
  QString defaultTestUrl = {};
  // Loads the account and its nodes anew, and tells whether that worked. None while nobody can sign in.
  std::function<QCoro::Task<bool>()> reloadSubscriptionInfo = {};
};

// Groups and nodes: which one is used, which ones are up, and how far away they are.
class ProxiesControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("node_selector_controller.h")
  Q_PROPERTY(NodeSelectorController *selector READ shownSelector CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  ProxiesControllers(const Services &services, ProfileList &profiles, CoreControllers &core,
                     BackendControllers &backend, ProxiesSurroundings surroundings = {});
  ~ProxiesControllers() override;

  // For who wants to connect: whether the traffic leads to a node. If it doesn't, the user is asked to choose one.
  QCoro::Task<bool> findNode();

  BackendNodes &nodes;
  ProxyController &controller;
  ModeSwitch &modes;
  LoginRouting &routing;
  NodeSelectorController &selector;
  const CurrentGroup &current;
  NodeStatusController &status;
  NodeMapController &dashboardMap;

 private:
  // The subscription may drop the node in use while the connection runs.
  QCoro::Task<> keepNode();
  // "Not tested" would stand beside "Connected".
  void measureNode();
  // A node may die while it is in use, and the user would go on reading how fast it is.
  void checkNode();
  NodeSelectorController *shownSelector() const { return &selector; }
};

#pragma once

#include <QCoroTask>
#include <QQmlEngine>
#include <functional>
#include <memory>

class AccountCentreControllers;
class ApiStatusController;
class BackendControllers;
class CoreCardsController;
class CoreControllers;
class CoreLogsPageController;
class DashboardController;
class ModeActions;
class NodeMapController;
class PlanController;
class ProxiesControllers;
class RequestsPageController;
struct Services;
class SystemControllers;

// What the dashboard shows of the folders above.
struct DashboardSources {
  CoreControllers &core;
  SystemControllers &system;
  BackendControllers &backend;
  ProxiesControllers &proxies;
  AccountCentreControllers &accountCentre;
};

// What the dashboard lets others do, or asks them. The first two tell whether it worked.
struct DashboardSurroundings {
  std::function<QCoro::Task<bool>()> exportLogs;
  std::function<QCoro::Task<bool>()> refreshSubscription = {};  // none while nobody can sign in
  std::function<bool()> offersPlans = [] { return false; };     // whether there is a page of plans
};

// This folder's controllers: the program makes them, its pages read them.
class DashboardControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("account_centre_controllers.h")
  Q_MOC_INCLUDE("api_status_controller.h")
  Q_MOC_INCLUDE("core_cards_controller.h")
  Q_MOC_INCLUDE("dashboard_controller.h")
  Q_MOC_INCLUDE("mode_actions.h")
  Q_MOC_INCLUDE("node_map_controller.h")
  Q_MOC_INCLUDE("plan_controller.h")
  Q_PROPERTY(DashboardController *dashboard READ dashboard CONSTANT)
  Q_PROPERTY(NodeMapController *map READ map CONSTANT)
  Q_PROPERTY(ApiStatusController *apiStatus READ apiStatus CONSTANT)
  Q_PROPERTY(AccountCentreControllers *accountCentre READ accountCentre CONSTANT)
  Q_PROPERTY(ModeActions *modes READ modes CONSTANT)
  Q_PROPERTY(PlanController *plan READ plan CONSTANT)
  Q_PROPERTY(CoreCardsController *core READ core CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;
  const DashboardSources m_sources;

 public:
  DashboardControllers(const Services &services, const DashboardSources &sources, DashboardSurroundings surroundings);
  ~DashboardControllers() override;

  DashboardController *dashboard() const;
  NodeMapController *map() const;
  ApiStatusController *apiStatus() const;
  AccountCentreControllers *accountCentre() const { return &m_sources.accountCentre; }
  ModeActions *modes() const;
  PlanController *plan() const;
  CoreCardsController *core() const;
  RequestsPageController *requests() const;
  CoreLogsPageController *logs() const;
};

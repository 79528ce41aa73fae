#pragma once

#include <QCoroTask>
#include <QQmlEngine>
#include <functional>
#include <memory>

#include "json.h"

class BackendControllers;
class CoreControllers;
struct Deployment;
class DiagnosticsCardController;
class ProxiesControllers;
struct Services;
class SystemControllers;
class ToolboxController;

// What the tools work with.
struct ToolsSources {
  CoreControllers &core;
  SystemControllers &system;
  BackendControllers &backend;
  ProxiesControllers &proxies;
};

// What helps people to find out what is wrong, and to do better.
class ToolsControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("diagnostics_card_controller.h")
  Q_MOC_INCLUDE("toolbox_controller.h")
  Q_PROPERTY(ToolboxController *toolbox READ toolbox CONSTANT)
  Q_PROPERTY(DiagnosticsCardController *diagnostics READ diagnostics CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  ToolsControllers(const Services &services, const Deployment &deployment, const ToolsSources &sources,
                   std::function<QCoro::Task<bool>()> exportLogs);
  ~ToolsControllers() override;

  // Gives the code of what it has found: "W-NODE-05" if the node is dead.
  QCoro::Task<QString> diagnoseNetwork();
  // Null if there was none.
  Json latestDiagnostic() const;

  ToolboxController *toolbox() const;
  DiagnosticsCardController *diagnostics() const;
};

#pragma once

#include <QQmlEngine>
#include <memory>

#include "view_requests.h"

class AntiInterferenceController;
class AppDatabase;
class BackendControllers;
class CoreControllers;
class DnsSettingsController;
class GeodataController;
class ProxySettingsController;
class SavedRulesController;
struct Services;
class SettingSwitches;
class SystemControllers;
class ToolsControllers;
class UpdateControllers;

// What the settings show of the folders above.
struct SettingsSources {
  CoreControllers &core;
  SystemControllers &system;
  BackendControllers &backend;
  ToolsControllers &tools;
  UpdateControllers &update;
};

// The pages on which the program is set up.
class SettingsControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("anti_interference_controller.h")
  Q_MOC_INCLUDE("dns_settings_controller.h")
  Q_MOC_INCLUDE("geodata_controller.h")
  Q_MOC_INCLUDE("proxy_settings_controller.h")
  Q_MOC_INCLUDE("setting_switches.h")
  Q_MOC_INCLUDE("system_controllers.h")
  Q_MOC_INCLUDE("tools_controllers.h")
  Q_MOC_INCLUDE("update_controllers.h")
  Q_PROPERTY(SettingSwitches *switches READ switches CONSTANT)
  Q_PROPERTY(ProxySettingsController *proxy READ proxy CONSTANT)
  Q_PROPERTY(AntiInterferenceController *antiInterference READ antiInterference CONSTANT)
  Q_PROPERTY(DnsSettingsController *dns READ dns CONSTANT)
  Q_PROPERTY(GeodataController *geodata READ geodata CONSTANT)
  Q_PROPERTY(SystemControllers *system READ system CONSTANT)
  Q_PROPERTY(ToolsControllers *tools READ tools CONSTANT)
  Q_PROPERTY(UpdateControllers *update READ update CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;
  const SettingsSources m_sources;

 public:
  SettingsControllers(const Services &services, AppDatabase &database, const SettingsSources &sources);
  ~SettingsControllers() override;

  SettingSwitches *switches() const;
  ProxySettingsController *proxy() const;
  AntiInterferenceController *antiInterference() const;
  DnsSettingsController *dns() const;
  GeodataController *geodata() const;
  SystemControllers *system() const { return &m_sources.system; }
  ToolsControllers *tools() const { return &m_sources.tools; }
  UpdateControllers *update() const { return &m_sources.update; }

  SavedRulesController *rules() const;

  // For the pages that the settings open above themselves.
  ViewRequests *pages() const;
};

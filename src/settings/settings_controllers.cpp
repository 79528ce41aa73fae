#include "settings_controllers.h"

#include "anti_interference_controller.h"
#include "app_state.h"
#include "backend_controllers.h"
#include "core_controllers.h"
#include "dns_settings_controller.h"
#include "geodata_controller.h"
#include "proxy_settings_controller.h"
#include "saved_rules_controller.h"
#include "setting_switches.h"

// Each is made of those before it.
struct SettingsControllers::Parts {
  Parts(const Services &services, AppDatabase &database, const SettingsSources &sources)
      : switches(services.state),
        proxy(services, pages),
        antiInterference(services, sources.backend.config, sources.core.connection),
        dns(services, pages),
        geodata(sources.core.api, services.toasts),
        rules(services, database, sources.core.connection) {}

  ViewRequests pages;
  SettingSwitches switches;
  ProxySettingsController proxy;
  AntiInterferenceController antiInterference;
  DnsSettingsController dns;
  GeodataController geodata;
  SavedRulesController rules;
};

SettingsControllers::SettingsControllers(const Services &services, AppDatabase &database,
                                         const SettingsSources &sources)
    : m_parts(new Parts(services, database, sources)), m_sources(sources) {}

SettingsControllers::~SettingsControllers() = default;

SettingSwitches *SettingsControllers::switches() const { return &m_parts->switches; }
ProxySettingsController *SettingsControllers::proxy() const { return &m_parts->proxy; }
AntiInterferenceController *SettingsControllers::antiInterference() const { return &m_parts->antiInterference; }
DnsSettingsController *SettingsControllers::dns() const { return &m_parts->dns; }
GeodataController *SettingsControllers::geodata() const { return &m_parts->geodata; }
SavedRulesController *SettingsControllers::rules() const { return &m_parts->rules; }
ViewRequests *SettingsControllers::pages() const { return &m_parts->pages; }

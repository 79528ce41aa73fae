#pragma once

#include "auto_refresh_page_state.h"
#include "busy_mark.h"

struct AppSettingProps;
struct CampusNetworkConfig;
class RemoteConfigService;
class SetupActionController;

// Other ways to the nodes, for networks that interfere with the usual ones. The operator gives their addresses with the
// remote configuration, and they are asked for anew whenever somebody comes to the page.
class AntiInterferenceController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ isBusy NOTIFY changed FINAL)
  // The number of the entry route, from 1 on; 0 without one.
  Q_PROPERTY(int route READ route NOTIFY changed FINAL)

 public:
  AntiInterferenceController(const Services &services, RemoteConfigService &config, SetupActionController &connection);

  bool isEnabled() const;
  bool isBusy() const { return m_busy; }
  int route() const;

  Q_INVOKABLE void setAntiInterferenceMode(bool on);
  Q_INVOKABLE void chooseCampusEntryRoute();

 signals:
  void changed();

 private:
  QCoro::Task<CampusNetworkConfig> fetchCampusNetworkConfig();
  QCoro::Task<> refreshCampusNetworkConfig(Wanted wanted);
  QCoro::Task<> switchMode(bool on);
  QCoro::Task<> switchOn();
  QCoro::Task<> askForRoute();
  QCoro::Task<> apply(std::function<void(AppSettingProps &settings)> change);
  void tellEnd(const Outcome<> &done, const char *success);

  AppState &m_state;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  RemoteConfigService &m_config;
  SetupActionController &m_connection;
  BusyMark m_busy{[this] { emit changed(); }};
  StillWanted m_refreshes;
  Existence m_exists;
  AutoRefreshPageState m_page;
};

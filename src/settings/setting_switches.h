#pragma once

#include "setting_switch.h"

struct SettingsState;

// All settings that are simply on or off. What follows from them, others do: they listen to the settings.
class SettingSwitches : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(SettingSwitch *autoRun MEMBER m_autoRun CONSTANT)
  Q_PROPERTY(SettingSwitch *allowLan MEMBER m_allowLan CONSTANT)
  Q_PROPERTY(SettingSwitch *systemProxy MEMBER m_systemProxy CONSTANT)
  Q_PROPERTY(SettingSwitch *bypassDomainRouting MEMBER m_bypassDomainRouting CONSTANT)
  Q_PROPERTY(SettingSwitch *closeConnections MEMBER m_closeConnections CONSTANT)
  Q_PROPERTY(SettingSwitch *autoSetSystemDns MEMBER m_autoSetSystemDns CONSTANT)
  Q_PROPERTY(SettingSwitch *openLogs MEMBER m_openLogs CONSTANT)
  Q_PROPERTY(SettingSwitch *coreIpv6 MEMBER m_coreIpv6 CONSTANT)
  Q_PROPERTY(SettingSwitch *dnsIpv6 MEMBER m_dnsIpv6 CONSTANT)
  Q_PROPERTY(SettingSwitch *overrideDns MEMBER m_overrideDns CONSTANT)

 public:
  explicit SettingSwitches(SettingsState &settings);

 private:
  SettingSwitch *const m_autoRun;
  SettingSwitch *const m_allowLan;
  SettingSwitch *const m_systemProxy;
  SettingSwitch *const m_bypassDomainRouting;
  SettingSwitch *const m_closeConnections;
  SettingSwitch *const m_autoSetSystemDns;
  SettingSwitch *const m_openLogs;
  SettingSwitch *const m_coreIpv6;
  SettingSwitch *const m_dnsIpv6;
  SettingSwitch *const m_overrideDns;
};

#pragma once

#include <QQmlEngine>

#include "waiting.h"

struct AppState;
class Dialogs;
struct Services;
class ToastHost;
class ViewRequests;

// The local proxy service: what of its settings isn't simply on or off.
class ProxySettingsController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QString mixedPort READ mixedPort NOTIFY changed FINAL)
  Q_PROPERTY(QString address READ address NOTIFY changed FINAL)
  // Empty while the system's DNS answers for the bypassed domains.
  Q_PROPERTY(QString intranetDnsServer READ intranetDnsServer NOTIFY changed FINAL)
  Q_PROPERTY(QString stackMode READ stackMode NOTIFY changed FINAL)

 public:
  // Lists are edited on pages of their own.
  ProxySettingsController(const Services &services, ViewRequests &pages);

  QString mixedPort() const;
  QString address() const { return "127.0.0.1:" + mixedPort(); }
  QString intranetDnsServer() const;
  QString stackMode() const;

  Q_INVOKABLE void editMixedPort() { detach(askForMixedPort()); }
  Q_INVOKABLE void editBypassDomains();
  Q_INVOKABLE void editIntranetDnsServer() { detach(askForIntranetDnsServer()); }
  Q_INVOKABLE void chooseStackMode() { detach(askForStackMode()); }

 signals:
  void changed();

 private:
  QCoro::Task<> askForMixedPort();
  QCoro::Task<> askForIntranetDnsServer();
  QCoro::Task<> askForStackMode();

  AppState &m_state;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  ViewRequests &m_pages;
  Existence m_exists;
};

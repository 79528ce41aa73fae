#pragma once

#include <QQmlEngine>

#include "waiting.h"

struct AppState;
class Dialogs;
struct Dns;
struct Services;
class ViewRequests;

// How names are resolved. The core takes these settings over with its next document only.
class DnsSettingsController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Whether a connection goes on with the former settings.
  Q_PROPERTY(bool waitsForReconnect READ waitsForReconnect NOTIFY changed FINAL)
  // Each has a `text`, which is its `value` too.
  Q_PROPERTY(QVariantList modes READ modes CONSTANT FINAL)
  Q_PROPERTY(QString mode READ mode WRITE setMode NOTIFY changed FINAL)
  Q_PROPERTY(int serverCount READ serverCount NOTIFY changed FINAL)
  Q_PROPERTY(QStringList fakeIpFilter READ fakeIpFilter NOTIFY changed FINAL)
  Q_PROPERTY(QString fakeIpRange READ fakeIpRange NOTIFY changed FINAL)
  // The anti-interference mode needs these settings, and decides whether they hold.
  Q_PROPERTY(bool forced READ isForced NOTIFY changed FINAL)
  Q_PROPERTY(bool overriding READ isOverriding WRITE setOverriding NOTIFY changed FINAL)
  Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed FINAL)
  // The ids of the texts that say which of the settings are in force.
  Q_PROPERTY(QStringList notes READ notes NOTIFY changed FINAL)

 public:
  // Lists and further options have pages of their own.
  DnsSettingsController(const Services &services, ViewRequests &pages);

  bool waitsForReconnect() const;
  QVariantList modes() const;
  QString mode() const;
  void setMode(const QString &mode);
  int serverCount() const;
  QStringList fakeIpFilter() const;
  QString fakeIpRange() const;
  bool isForced() const;
  bool isOverriding() const;
  void setOverriding(bool on);
  bool isEnabled() const;
  QStringList notes() const;

  Q_INVOKABLE void chooseMode() { detach(askForMode()); }
  Q_INVOKABLE void editServers();
  Q_INVOKABLE void openOptions();
  Q_INVOKABLE void enable();
  Q_INVOKABLE void editFakeIpFilter() { detach(askForFakeIpFilter()); }
  Q_INVOKABLE void editFakeIpRange() { detach(askForFakeIpRange()); }

 signals:
  void changed();

 private:
  const Dns &dns() const;
  void update(const std::function<void(Dns &dns)> &change);
  QCoro::Task<> askForMode();
  QCoro::Task<> askForFakeIpFilter();
  QCoro::Task<> askForFakeIpRange();

  AppState &m_state;
  Dialogs &m_dialogs;
  ViewRequests &m_pages;
  Existence m_exists;
};

#pragma once

#include "network_services.h"
#include "proxy_snapshot.h"

// What the program has done to one service: how the user had it, and all that was written since.
struct ServiceProxyChange {
  ServiceIdentity service;
  ServiceProxySnapshot before;
  QList<int> ports;
  QList<QStringList> bypassLists;  // the latest one last
  QList<int> livePorts;            // that the user had set: of another proxy program on this computer, which ran
  bool isBeingRestored = false;

  bool namesUs(const ProxyServerSetting &setting) const {
    return setting.server == localAddress && ports.contains(setting.port);
  }

  static PlainFields fields();
  bool operator==(const ServiceProxyChange &) const;
};

// The service as it would be without us. Each setting that still shows what the program wrote goes back to what it was;
// one that somebody else has changed meanwhile stays as it is. That holds for half-written changes too.
ServiceProxySnapshot withoutUs(const ServiceProxyChange &change, const ServiceProxySnapshot &now);

// Notes each change in a file before it is made and until it is undone, so that the user's settings also come back
// after a crash.
class ProxyChanges {
 public:
  explicit ProxyChanges(QString path);

  const QList<ServiceProxyChange> &all() const { return m_changes; }
  std::optional<ServiceProxyChange> find(const ServiceIdentity &service) const;

  // Tells whether it stands in the file now.
  bool note(const ServiceProxyChange &change);
  void forget(const ServiceIdentity &service);

 private:
  void drop(const ServiceIdentity &service);
  bool write();

  QString m_path;
  QList<ServiceProxyChange> m_changes;
  bool m_isOnDisk = true;  // the file holds just these
};

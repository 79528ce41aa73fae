#pragma once

#include "network_services.h"
#include "preference_store.h"
#include "serial_task_queue.h"
#include "settings_writer.h"

// A service whose DNS servers the program has added to, and its servers before.
struct SystemDnsRecord {
  QString service;
  QStringList servers;
  std::optional<ServiceIdentity> identity;  // none in records of older versions
  static PlainFields fields();
  bool operator==(const SystemDnsRecord &) const;
};

// Adds a resolver of the program's own to the Mac's DNS servers while TUN carries the traffic, and takes it away again.
// The record stands in the preferences for that long, so that it also goes after a crash.
class SystemDnsOverride : public QObject {
  Q_OBJECT
 public:
  SystemDnsOverride(CommandRunner runner, PreferenceStore &store, QString fallbackServer,
                    std::shared_ptr<PasswordQuestions> questions = std::make_shared<PasswordQuestions>());

  QCoro::Task<> setEnabled(bool enabled);
  // The user tries again what he has refused.
  void tryAgain();
  // Looks whether all is still as it should be: the network is another, or the program comes back to the front.
  QCoro::Task<> resync();
  // The user may be asked for his password for a network that he has left.
  QCoro::Task<> endNeedlessQuestion();

  // For the end of the program or of a session: from here on nothing is added, until resume().
  QCoro::Task<> shutdown();
  void resume();

 signals:
  // The resolver is still among the Mac's servers, and can't be taken away.
  void leftBehind(const QString &server);

 private:
  // What is to be given back.
  struct Rest {
    QList<SystemDnsRecord> records;
    QStringList services;      // where that can be done now; the others wait for their network location
    QList<OsCommand> changes;  // that do it
  };

  void beginAnew();
  QCoro::Task<> sync();
  QCoro::Task<> apply(NetworkTools &tools);
  QCoro::Task<> restoreWithPatience(NetworkTools &tools);
  // Tells whether all is given back that can be now.
  QCoro::Task<bool> restore(NetworkTools &tools);
  QCoro::Task<Rest> findRest(NetworkTools &tools, NetworkServices services);
  QCoro::Task<> keep(QList<SystemDnsRecord> records);
  QList<SystemDnsRecord> readRecords() const;

  CommandRunner m_runner;
  PreferenceStore &m_store;
  QString m_fallbackServer;
  SettingsWriter m_writer;
  bool m_enabled = false;
  bool m_isTold = false;  // that something was left behind
  int m_suspensions = 0;
  Existence m_exists;
  SerialTaskQueue m_queue;
};

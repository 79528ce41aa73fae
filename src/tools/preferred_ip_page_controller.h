#pragma once

#include <QQmlEngine>

#include "cloudflare_ip_optimizer.h"
#include "waiting.h"

struct AppState;
class Dialogs;
struct Services;
class SetupActionController;
class ToastHost;

// The search for faster addresses, and their way into the core's document.
class PreferredIpPageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QString stageText READ stageText NOTIFY changed)
  Q_PROPERTY(QString counterLine READ counterLine NOTIFY changed)
  Q_PROPERTY(double progress READ progress NOTIFY changed)            // from 0 to 1
  Q_PROPERTY(QVariantList results READ results NOTIFY changed)        // { ip, latency, speed, region }, the best first
  Q_PROPERTY(QVariantList highlights READ highlights NOTIFY changed)  // { label, value, ip }
  Q_PROPERTY(bool running READ running NOTIFY changed)
  Q_PROPERTY(bool applying READ applying NOTIFY changed)

 public:
  PreferredIpPageController(const Services &services, CloudflareIpOptimizer engine, SetupActionController &connection);

  Q_INVOKABLE void open();
  Q_INVOKABLE void runScan();
  Q_INVOKABLE void applyAll();

  QString stageText() const;
  QString counterLine() const;
  double progress() const;
  QVariantList results() const;
  QVariantList highlights() const;
  bool running() const { return m_running; }
  bool applying() const { return m_applying; }

 signals:
  void changed();
  void applied();

 private:
  using Hosts = OrderedMap<QString, QString>;

  QCoro::Task<> show();
  QCoro::Task<> scan();
  QCoro::Task<> apply();
  // Gives the text that tells how it went.
  QCoro::Task<const char *> tryToApply(Wanted visit);
  QCoro::Task<> writeHosts(Hosts hosts);
  QCoro::Task<bool> takeBack(Hosts hosts, Hosts former, bool wasConnected);

  AppState &m_state;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  SetupActionController &m_connection;
  const CloudflareIpOptimizer m_engine;

  CloudflareOptimizeConfig m_config;
  CloudflareOptimizeProgress m_progress;
  QList<CloudflareIpResult> m_results;
  std::chrono::milliseconds m_elapsed{0};
  bool m_running = false;
  bool m_applying = false;
  StillWanted m_visits;  // each opening of the dialog begins anew
  Wanted m_visit = m_visits.begin();
  Existence m_exists;
};

#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "records/view_states.h"
#include "streaming_probe_runner.h"

struct AppState;
class Dialogs;
struct Services;
class ToastHost;

// Shows which streaming and AI services work by the node in use. It asks them only when the user wants it.
class StreamingUnlockPageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // { platform, name, text, status, testing }: status is a StreamingUnlockStatus as text, empty while there is none
  Q_PROPERTY(QVariantList services READ services NOTIFY changed)
  Q_PROPERTY(int available READ available NOTIFY changed)
  Q_PROPERTY(int completed READ completed NOTIFY changed)
  Q_PROPERTY(QString exitRegion READ exitRegion NOTIFY changed)
  Q_PROPERTY(bool running READ running NOTIFY changed)

 public:
  using LookupExit = std::function<QCoro::Task<std::optional<IpInfo>>()>;

  StreamingUnlockPageController(const Services &services, StreamingProbeRunner runner, LookupExit lookupExit);

  Q_INVOKABLE void open();
  Q_INVOKABLE void testAll();
  Q_INVOKABLE void retest(const QString &platform);

  QVariantList services() const;
  int available() const;
  int completed() const { return int(m_results.size()); }
  const QString &exitRegion() const { return m_exitRegion; }
  bool running() const { return m_running; }

 signals:
  void changed();

 private:
  QCoro::Task<> show();
  bool ensureConnected();
  QCoro::Task<> runAll();
  QCoro::Task<> runOne(StreamingPlatform platform);
  QCoro::Task<> fetchExitRegion(Wanted wanted);
  void onResult(const StreamingProbeResult &result, const Wanted &wanted);
  QString describe(StreamingPlatform platform) const;

  const AppState &m_state;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  const StreamingProbeRunner m_runner;
  const LookupExit m_lookupExit;

  QHash<StreamingPlatform, StreamingProbeResult> m_results;
  QSet<StreamingPlatform> m_testing;
  QString m_exitRegion;
  bool m_running = false;
  StillWanted m_visits;  // each opening of the dialog begins anew
  Wanted m_visit = m_visits.begin();
  Existence m_exists;
};

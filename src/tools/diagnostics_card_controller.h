#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "network_diagnostic_runner.h"

struct AppState;
class NetworkDiagnostic;
struct Services;
class ToastHost;

// The card from which the user starts the diagnostic and saves the logs for support. Its report lasts as long as he
// stays on the page.
class DiagnosticsCardController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QString selection READ selection NOTIFY selectionChanged)
  Q_PROPERTY(QStringList report READ report NOTIFY changed)  // its lines, the verdict first; empty if there is none
  Q_PROPERTY(bool good READ good NOTIFY changed)
  Q_PROPERTY(bool running READ running NOTIFY changed)
  Q_PROPERTY(bool exporting READ exporting NOTIFY changed)

 public:
  using ExportLogs = std::function<QCoro::Task<bool>()>;

  DiagnosticsCardController(const Services &services, NetworkDiagnostic &diagnostic, ExportLogs exportLogs);

  Q_INVOKABLE void runDiagnostic();
  Q_INVOKABLE void exportLogs();

  QString selection() const;
  QStringList report() const;
  bool good() const { return m_report && m_report->isGood(); }
  bool running() const { return m_running; }
  bool exporting() const { return m_exporting; }

 signals:
  void changed();
  void selectionChanged();

 private:
  QCoro::Task<> run();
  QCoro::Task<> save();

  const AppState &m_state;
  ToastHost &m_toasts;
  NetworkDiagnostic &m_diagnostic;
  const ExportLogs m_exportLogs;

  std::optional<NetworkDiagnosticReport> m_report;
  BusyMark m_running{[this] { emit changed(); }};
  BusyMark m_exporting{[this] { emit changed(); }};
  StillWanted m_visits;
  Wanted m_visit = m_visits.begin();
};

// The report as people read and copy it, in lines.
QStringList renderNetworkDiagnosticReport(const NetworkDiagnosticReport &report);

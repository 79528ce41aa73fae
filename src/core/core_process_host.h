#pragma once

#include "core_lifecycle.h"
#include "core_process.h"
#include "ipc_server.h"

// Keeps the core as the latest request wants it: running, started anew, stopped, or closed for good. Requests aren't
// done one by one: whatever was asked for meanwhile is answered together with the latest. There is never more than one
// core process; as long as the end of one wasn't seen, no other is started.
class CoreProcessHost : public QObject {
  Q_OBJECT
 public:
  CoreProcessHost(IpcServer &server, const QString &executable, CoreProcessLimits limits = {});

  // Throws DesktopCoreFailure.
  QCoro::Task<CoreLifecycleResult> request(LifecycleTarget target);

  std::optional<CoreSession> session() const;
  const QString &executable() const { return m_executable; }

  // For a running core that can't be relied on any more: ends its process, and tells so.
  void giveUp(const QString &code, const QString &reason);

  // Doesn't wait until it has ended.
  void kill();

 signals:
  void processStarted(qint64 process);
  void sessionFailed(const DesktopCoreFailure &failure);

 private:
  struct Request {
    int revision = 0;
    LifecycleTarget target = LifecycleTarget::stopped;
    SharedResult<CoreLifecycleResult> result;
  };

  QCoro::Task<> work();
  QCoro::Task<LifecycleTarget> reach(LifecycleTarget target);
  QCoro::Task<bool> start();
  QCoro::Task<> launch();
  QCoro::Task<> end();
  void answer();
  void refuse(int revision, const std::exception_ptr &failure);

  void tellChange();
  void failSession(const QString &code, std::exception_ptr cause = {});
  DesktopCoreFailure failure(const QString &code, DesktopCorePhase phase, std::exception_ptr cause = {}) const;
  bool isRunning() const;
  bool isCoreWanted() const;

  IpcServer &m_server;
  const QString m_executable;
  const CoreProcessLimits m_limits;

  Request m_latest;
  QList<Request> m_requests;  // unanswered
  bool m_working = false;
  SharedResult<> m_change;  // whatever a start may wait for

  DesktopCorePhase m_phase = DesktopCorePhase::idle;
  std::shared_ptr<ChildProcess> m_process;
  CoreSession m_session;  // of that process

  Existence m_exists;
};

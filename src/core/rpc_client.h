#pragma once

#include <QTimer>
#include <chrono>
#include <map>

#include "app_log.h"
#include "core_event.h"
#include "core_method.h"
#include "failures.h"
#include "ipc_server.h"
#include "shared_result.h"
#include "waiting.h"

// How long a call may take. Its time runs anew with each reply to any other call, since a busy core isn't a dead one,
// but it ends in any case.
struct CoreCallTime {
  std::chrono::milliseconds silence = std::chrono::seconds(180);
  std::chrono::milliseconds inAll = std::min(3 * silence, silence + std::chrono::seconds(30));

  // For calls that hold up others.
  static CoreCallTime exactly(std::chrono::milliseconds limit) { return {limit, limit}; }
};

// Calls the core and hears its events. Calls run side by side.
class CoreRpcClient : public QObject {
  Q_OBJECT
 public:
  explicit CoreRpcClient(IpcServer &server, std::chrono::milliseconds connectionLimit = std::chrono::seconds(10));

  // Gives what the core answers, or nothing if it doesn't in time. A core that isn't there yet is waited for. Throws
  // CoreMethodException when the core refuses or the link to it ends.
  QCoro::Task<std::optional<Json>> call(CoreMethod method, Json arguments = {}, CoreCallTime time = {});

  // Ends all calls, and refuses new ones.
  void close();

 signals:
  void eventReceived(const CoreEvent &event);

 private:
  using Time = std::chrono::steady_clock::time_point;
  // Replies may be large, so they are handed on and never copied.
  using Reply = std::shared_ptr<Json>;
  struct Call {
    CoreMethod method;
    CoreCallTime time;
    QByteArray unsent;  // until the core is connected
    Time begun;
    SharedResult<Reply> reply;
  };

  void sendWaiting();
  void failAll(const CoreMethodException &failure);
  Time deadline(const Call &call) const;
  void endOverdueCalls();
  void wakeBefore(Time deadline);

  QCoro::Task<> readMessages();
  void handle(Json message);
  void handleReply(Json message);
  void handleEvents(Json events);

  IpcServer &m_server;
  const std::chrono::milliseconds m_connectionLimit;
  std::map<quint64, Call> m_calls;
  quint64 m_lastId = 0;
  Time m_lastReply;
  QTimer m_nextDeadline;
  bool m_closed = false;

  QList<QByteArray> m_unread;
  bool m_reading = false;
  Existence m_exists;
};

// How loud a caller logs the failure of a call: a core that is gone or slow is no news.
LogLevel coreErrorLogLevel(const std::exception_ptr &failure);

#include "rpc_client.h"

#include "failure_as.h"
#include "time_limit.h"
#include "worker.h"

using namespace std::chrono;

// A larger message takes longer to parse than the window may stand still.
constexpr qsizetype largestParsedAtOnce = 100'000;

// Null where there is none. A plain [] would add the key, for which the object copies all that it holds.
static Json take(Json &object, const char *key) {
  const auto found = object.find(key);
  return found == object.end() ? Json() : std::move(*found);
}

static CoreMethodException clientClosed() { return {"transport_disconnected", "Core RPC client is closed"}; }

CoreRpcClient::CoreRpcClient(IpcServer &server, milliseconds connectionLimit)
    : m_server(server), m_connectionLimit(connectionLimit) {
  m_nextDeadline.setSingleShot(true);
  m_nextDeadline.callOnTimeout(this, &CoreRpcClient::endOverdueCalls);
  connect(&server, &IpcServer::connected, this, &CoreRpcClient::sendWaiting);
  connect(&server, &IpcServer::disconnected, this, [this] {
    failAll({"transport_disconnected", "Core transport disconnected"});
  });
  connect(&server, &IpcServer::failed, this, [this](const QString &error) {
    failAll({"transport_error", "Core transport failed", error});
  });
  connect(&server, &IpcServer::received, this, [this](const QByteArray &message) {
    m_unread.append(message);
    if (!m_reading) detach(readMessages());
  });
}

QCoro::Task<std::optional<Json>> CoreRpcClient::call(CoreMethod method, Json arguments, CoreCallTime time) {
  if (m_closed) throw clientClosed();
  const quint64 id = ++m_lastId;
  const Json request = {{"id", std::to_string(id)}, {"method", method}, {"arguments", std::move(arguments)}};

  Call &call = m_calls[id];
  call = {method, time, dumpJson(request), steady_clock::now()};
  wakeBefore(deadline(call));
  const SharedResult<Reply> reply = call.reply;
  if (m_server.connection()) m_server.send(std::exchange(call.unsent, {}));

  const Reply answer = co_await reply.join();
  if (!answer) co_return std::nullopt;
  co_return std::move(*answer);
}

void CoreRpcClient::close() {
  m_closed = true;
  failAll(clientClosed());
}

void CoreRpcClient::sendWaiting() {
  QByteArrayList messages;
  for (auto &[id, call] : m_calls)
    if (!call.unsent.isEmpty()) messages.append(std::exchange(call.unsent, {}));
  for (const QByteArray &message : messages) m_server.send(message);  // if that fails, all calls are gone
}

void CoreRpcClient::failAll(const CoreMethodException &failure) {
  for (const auto &[id, call] : std::exchange(m_calls, {})) call.reply.fail(failure);
}

CoreRpcClient::Time CoreRpcClient::deadline(const Call &call) const {
  if (!call.unsent.isEmpty()) return call.begun + std::min(m_connectionLimit, call.time.silence);
  return std::min(std::max(call.begun, m_lastReply) + call.time.silence, call.begun + call.time.inAll);
}

void CoreRpcClient::endOverdueCalls() {
  const Time now = steady_clock::now();
  for (auto next = m_calls.begin(); next != m_calls.end();) {
    const auto &[id, call] = *next;
    if (now < deadline(call)) {
      wakeBefore(deadline(call));
      ++next;
      continue;
    }
    const auto waited = duration_cast<milliseconds>(now - call.begun);
    appLog(QStringLiteral("Core method %1 timed out after %2ms").arg(nameOf(call.method)).arg(waited.count()),
           LogLevel::warning);
    call.reply.succeed({});
    next = m_calls.erase(next);
  }
}

void CoreRpcClient::wakeBefore(Time deadline) {
  const auto left = std::max(0ms, ceil<milliseconds>(deadline - steady_clock::now()));
  if (!m_nextDeadline.isActive() || left < m_nextDeadline.remainingTimeAsDuration()) m_nextDeadline.start(left);
}

// One after another, so that events keep their order.
QCoro::Task<> CoreRpcClient::readMessages() {
  m_reading = true;
  while (!m_unread.isEmpty()) {
    const QByteArray message = m_unread.takeFirst();
    try {
      if (message.size() <= largestParsedAtOnce) {
        handle(parseJson(message));
      } else {
        const auto parse = [message] { return std::make_shared<Json>(parseJson(message)); };
        const std::shared_ptr<Json> parsed = co_await whileWanted(m_exists, onWorker(parse));
        handle(std::move(*parsed));
      }
    } catch (const std::exception &failure) {
      appLog(QStringLiteral("Failed to parse transport data: ") + failure.what(), LogLevel::error);
    }
  }
  m_reading = false;
}

void CoreRpcClient::handle(Json message) {
  if (!message.is_object()) throw FormatError("Core transport data is not an object");
  if (!message.contains("method")) return handleReply(std::move(message));

  const CoreMethod called = enumFromText<CoreMethod>(jsonToText(message["method"]));
  if (called == CoreMethod::message) return handleEvents(take(message, "arguments"));
  appLog("Unknown core callback method: " + nameOf(called), LogLevel::warning);
}

void CoreRpcClient::handleReply(Json message) {
  const Json error = take(message, "error");
  std::optional<CoreMethodException> refusal;
  if (error.is_object())
    refusal.emplace(jsonToText(error.value("code", Json())), jsonToText(error.value("message", Json())),
                    error.value("details", Json()));
  const Json id = take(message, "id");
  const quint64 number = id.is_null() ? 0 : jsonToText(id).toULongLong();

  m_lastReply = steady_clock::now();
  const auto call = m_calls.extract(number);
  if (!call) return;  // it came too late, or twice
  if (refusal)
    call.mapped().reply.fail(*refusal);
  else
    call.mapped().reply.succeed(std::make_shared<Json>(take(message, "result")));
}

void CoreRpcClient::handleEvents(Json events) {
  if (!events.is_array()) events = Json::array({std::move(events)});
  for (Json &event : events) {
    if (!event.is_object()) continue;
    try {
      emit eventReceived(coreEventFromJson(std::move(event)));
    } catch (const std::exception &failure) {
      appLog(QStringLiteral("Unable to parse Core event: ") + failure.what(), LogLevel::error);
    }
  }
}

LogLevel coreErrorLogLevel(const std::exception_ptr &failure) {
  const auto *refused = failureAs<CoreMethodException>(failure);
  const bool linkEnded =
      refused && (refused->code() == "transport_disconnected" || refused->code() == "transport_error");
  return linkEnded || failureAs<TimedOut>(failure) ? LogLevel::debug : LogLevel::warning;
}

#pragma once

#include <QElapsedTimer>

#include "endpoint_health.h"
#include "endpoint_store.h"
#include "http_client.h"
#include "remote_config.h"
#include "retry_policy.h"

// The time that an operation may take. Copies share its beginning, so that several requests can share one.
class TimeBudget {
 public:
  explicit TimeBudget(std::chrono::milliseconds whole = std::chrono::seconds(45),
                      std::chrono::milliseconds attempt = std::chrono::seconds(20))
      : m_whole(whole), m_attempt(attempt) {
    m_since.start();
  }

  // Throws TimedOut when it is used up.
  std::chrono::milliseconds nextAttempt() const;
  std::chrono::milliseconds remaining() const;

 private:
  std::chrono::milliseconds m_whole;
  std::chrono::milliseconds m_attempt;
  QElapsedTimer m_since;
};

// What the program wants from the backend, whichever host gives it.
struct ApiOperation {
  QUrl url;  // on the preferred host
  RetryPolicy retry = singleAttempt;
  Wanted stillWanted = {};
  bool acceptsSuccessWhenUnwanted = false;
  std::optional<QList<QUrl>> candidates = {};  // else those of the remote configuration
  std::optional<TimeBudget> budget = {};       // else one that begins with the operation
  Json eventFields = Json::object();           // more of them for each event, such as "operation"
  bool isLogged = true;                        // in the event log; the host that answered is then remembered too
};

// Runs an operation on the host that will most likely answer, and on the next ones where its policy allows that.
class ApiExecutor {
 public:
  struct Attempt {
    QUrl url;
    std::chrono::milliseconds limit;  // after which the request must have ended, so that no two hosts work on it
  };
  using Request = std::function<QCoro::Task<HttpResponse>(Attempt attempt)>;

  ApiExecutor(RemoteConfigService &config, ApiEndpointStore &store, ApiEndpointRegistry &registry)
      : m_config(config), m_store(store), m_registry(registry) {}

  // Gives the answer of whatever status. Throws the last host's failure, TimedOut, XboardAuthException if there is no
  // host to ask, and SupersededRequest as soon as nobody wants the answer: then no failure is counted.
  QCoro::Task<HttpResponse> run(ApiOperation operation, Request request);

  // The hosts of the remote configuration, the one that answered last first. Throws XboardAuthException.
  QCoro::Task<QList<QUrl>> candidates();
  // The same for an account that a host has served: that one is the first if nobody knows which answered last. What was
  // safe in transit stays so.
  QCoro::Task<QList<QUrl>> candidatesFor(QUrl host);

 private:
  struct Course;

  ApiEndpointRegistry::Order nextHosts(Course &course);
  QCoro::Task<> takeNewHosts(Course &course);
  QCoro::Task<bool> mayAskNext(Course &course, QUrl endpoint, Request request);

  RemoteConfigService &m_config;
  ApiEndpointStore &m_store;
  ApiEndpointRegistry &m_registry;
  Existence m_exists;
};

#pragma once

#include <QElapsedTimer>

#include "request_failure.h"

// What the event log is told of one request: that it starts, and how it ended.
class RequestTrace {
 public:
  // The details stand in each of its events.
  RequestTrace(const QString &stage, const QUrl &endpoint, const Json &details);

  std::chrono::milliseconds elapsed() const { return std::chrono::milliseconds(m_timer.elapsed()); }

  // What is known of it now, for a record of its failure.
  RequestFacts facts() const;

  void recordStart(const QString &event) const;
  void recordEnd(const QString &event, const Json &outcome = Json::object()) const;

 private:
  QString m_stage;
  QUrl m_endpoint;
  QString m_attemptId;
  QElapsedTimer m_timer;
  Json m_fields;
};

#include "request_trace.h"

#include <QDateTime>

#include "event_log.h"
#include "event_references.h"

RequestTrace::RequestTrace(const QString &stage, const QUrl &endpoint, const Json &details)
    : m_stage(stage), m_endpoint(endpoint), m_attemptId(newAttemptId()) {
  m_timer.start();
  m_fields = {{"stage", stage},
              {"attempt_id", m_attemptId},
              {"endpoint_ref", endpointRef(endpoint)},
              {"started_at_unix_ms", QDateTime::currentMSecsSinceEpoch()}};
  m_fields.update(details);
}

RequestFacts RequestTrace::facts() const {
  return {.stage = m_stage, .attemptId = m_attemptId, .elapsedMs = elapsed().count(), .endpoint = m_endpoint};
}

void RequestTrace::recordStart(const QString &event) const { EventLog::shared().record(event, m_fields); }

void RequestTrace::recordEnd(const QString &event, const Json &outcome) const {
  Json fields = m_fields;
  fields.update({{"finished_at_unix_ms", QDateTime::currentMSecsSinceEpoch()}, {"elapsed_ms", elapsed().count()}});
  fields.update(outcome);
  EventLog::shared().record(event, fields);
}

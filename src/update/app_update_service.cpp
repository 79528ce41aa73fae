#include "app_update_service.h"

#include <QCoroTimer>
#include <QElapsedTimer>
#include <QUrlQuery>

#include "app_log.h"
#include "app_version.h"
#include "event_references.h"
#include "failure_as.h"
#include "failures.h"
#include "http_request_service.h"
#include "remote_config.h"
#include "time_limit.h"

using namespace std::chrono_literals;

static QString newRefreshToken() {
  static int refreshes = 0;
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return QStringLiteral("%1-%2").arg(std::chrono::floor<std::chrono::microseconds>(now).count()).arg(++refreshes);
}

// What support reads of a failure.
static Json updateFailureFields(const std::exception_ptr &failure, const char *stage) {
  Json fields = toLogFields(classifyNetworkFailure(failure, {.stage = stage}));
  if (const auto *envelope = failureAs<RemoteConfigEnvelopeError>(failure)) {
    using Reason = RemoteConfigCipherFailure;
    const bool isForeign = envelope->reason == Reason::signature || envelope->reason == Reason::keyMismatch;
    fields["reason"] = isForeign ? "config_signature" : "config_decrypt";
  } else if (failureAs<FormatError>(failure)) {
    fields["reason"] = "manifest_format";
  } else if (failureAs<UpdateServiceUnavailable>(failure)) {
    fields["reason"] = "configuration_unavailable";
  }
  return fields;
}

// Of several sources that failed, the one that says most is told.
static int severityOf(const std::exception_ptr &failure) {
  return failureAs<RemoteConfigEnvelopeError>(failure) ? 3 : failureAs<FormatError>(failure) ? 2 : 1;
}

static bool mayPass(const std::exception_ptr &failure) {
  const auto network = networkFailureOf(failure);
  if (!network || network->kind == ApiNetworkFailure::cancelled) return false;
  return !network->httpStatus || *network->httpStatus == 408 || *network->httpStatus == 429 ||
         *network->httpStatus >= 500;
}

QCoro::Task<AppUpdateCheckResult> AppUpdateService::checkForUpdate(QString currentVersion, bool force,
                                                                   Wanted stillWanted) {
  const Wanted wanted = [exists = Wanted(m_exists), stillWanted] {
    return exists() && (!stillWanted || stillWanted());
  };
  const Check check{newAttemptId(), force ? newRefreshToken() : QString(), wanted};
  QElapsedTimer time;
  time.start();
  const auto record = [&](const char *event, Json fields) {
    fields["check_id"] = check.id;
    if (time.elapsed()) fields["elapsed_ms"] = time.elapsed();
    diagEvent(event, fields);
  };
  record("app.update.check.started", {{"transport", "direct_http"}, {"current_version", currentVersion}});

  const char *stage = "main_config";
  const auto sources = co_await outcomeOf(findSources(check));
  Outcome<Package> package{.failure = sources.failure};
  if (sources.value) {
    record("app.update.config.succeeded", {{"source_count", sources.value->size()}, {"package_key", m_packageKey}});
    stage = "update_manifest";
    package = co_await outcomeOf(fetchManifest(*sources.value, check));
  }
  if (!wanted()) {
    record("app.update.check.deferred", Json::object());
    throw SupersededRequest();
  }
  if (package.failure) {
    record("app.update.check.failed", updateFailureFields(package.failure, stage));
    std::rethrow_exception(package.failure);
  }

  const Package &found = *package.value;
  AppUpdateCheckResult result;
  if (found) result.status = AppUpdateStatus::upToDate;
  if (found && compareAppVersions(found->version, currentVersion) > 0) result = {AppUpdateStatus::available, found};
  Json fields{{"status", result.status}, {"package_key", m_packageKey}};
  if (found) fields["remote_version"] = found->version;
  record("app.update.check.completed", fields);
  co_return result;
}

QCoro::Task<QList<QUrl>> AppUpdateService::findSources(Check check) {
  if (m_packageKey.isEmpty()) throw UpdateServiceUnavailable();
  const RemoteConfig config = co_await whileWanted(check.stillWanted, m_config.latest());
  const QList<QUrl> sources = updateManifestSources(config->payload, m_deployment.update.manifests);
  if (sources.isEmpty()) throw UpdateServiceUnavailable();
  co_return sources;
}

// Twice at the most, and the second time only those that may have recovered.
QCoro::Task<AppUpdateService::Package> AppUpdateService::fetchManifest(QList<QUrl> sources, Check check) {
  QList<QUrl> active = sources;
  std::exception_ptr worst;
  for (int round = 1; round <= 2 && !active.isEmpty(); ++round) {
    if (round == 2) {
      diagEvent("app.update.retry.scheduled", {{"check_id", check.id}, {"round", round}, {"delay_ms", 300}});
      co_await QCoro::sleepFor(300ms);
    }
    for (const QUrl &source : QList(active)) {
      throwIfUnwanted(check.stillWanted);
      const Json fields{{"check_id", check.id},
                        {"source_index", sources.indexOf(source) + 1},
                        {"endpoint_ref", endpointRef(source)},
                        {"round", round},
                        {"transport", "direct_http"}};
      const auto package = co_await outcomeOf(tryManifest(source, check, fields));
      throwIfUnwanted(check.stillWanted);
      if (package.value) co_return *package.value;
      if (!worst || severityOf(package.failure) > severityOf(worst)) worst = package.failure;
      if (!mayPass(package.failure)) active.removeOne(source);
    }
  }
  std::rethrow_exception(worst);
}

static QCoro::Task<QByteArray> fetchBody(HttpRequestService &http, HttpRequest request) {
  const HttpResponse answer = expectSuccess(co_await http.sendDirect(std::move(request)));
  if (answer.body.isEmpty()) throw FormatError("Empty update manifest");
  co_return QByteArray(answer.body);
}

QCoro::Task<AppUpdateService::Package> AppUpdateService::tryManifest(QUrl source, Check check, Json fields) {
  HttpRequest request{.url = source,
                      .headers = {{"Cache-Control", "no-cache"}, {"Pragma", "no-cache"}},
                      .limits = {.whole = 8s},
                      .stillWanted = check.stillWanted};
  if (!check.refreshToken.isEmpty()) {
    QUrlQuery query(source);
    query.addQueryItem("_tarsil_update_refresh", check.refreshToken);
    request.url.setQuery(query);
  }
  if (fields["source_index"] > 1) diagEvent("app.update.source.fallback", fields);
  diagEvent("app.update.source.attempt.started", fields);
  QElapsedTimer time;
  time.start();

  const auto body = co_await outcomeOf(fetchBody(m_http, request));
  throwIfUnwanted(check.stillWanted);
  Package package;
  std::exception_ptr failure = body.failure;
  try {
    if (body.value) package = readUpdateManifest(*body.value, m_deployment.backend, source, m_packageKey);
  } catch (const FormatError &) {
    failure = std::current_exception();
  }
  if (failure) fields.update(updateFailureFields(failure, body.value ? "manifest_decode" : "manifest_fetch"));
  fields["elapsed_ms"] = time.elapsed();
  diagEvent(failure ? "app.update.source.attempt.failed" : "app.update.source.attempt.succeeded", fields);
  if (failure) std::rethrow_exception(failure);
  co_return package;
}

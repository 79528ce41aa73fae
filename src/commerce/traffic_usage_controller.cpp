#include "traffic_usage_controller.h"

#include "api_failure_text.h"
#include "app_log.h"
#include "app_state.h"
#include "failure_type.h"
#include "subscription_status.h"
#include "toast_host.h"
#include "traffic_value.h"

static QDate dayOf(qint64 seconds) { return QDateTime::fromSecsSinceEpoch(seconds).date(); }

static QStringList figuresOf(const TrafficUsageRecord &record) {
  return {dayOf(record.recordAt).toString(Qt::ISODate), formatByteSize(record.download), formatByteSize(record.upload),
          formatDecimalTrimmed(record.rate) + 'x', formatByteSize(record.charged())};
}

TrafficUsageController::TrafficUsageController(const Services &services, XboardApiClient &api,
                                               Refresh refreshSubscription, Clock clock)
    : m_services(services),
      m_api(api),
      m_refreshSubscription(std::move(refreshSubscription)),
      m_clock(std::move(clock)),
      m_rows({{"figures", [this](const QString &row) { return figuresOf(m_records[row.toInt()]); }}}),
      m_view(services, PageLabel::traffic,
             {.load = [this](Wanted wanted) { return load(wanted); }, .reset = [this] { forget(); }}) {
  connect(&services.state.accountSubscriptionProvider, &AnyProvider::changed, this, &TrafficUsageController::changed);
}

QString TrafficUsageController::chargedWhere(const std::function<bool(QDate day)> &counts) const {
  if (!m_isLoaded || m_failed) return "--";
  double sum = 0;
  for (const TrafficUsageRecord &record : m_records)
    if (counts(dayOf(record.recordAt))) sum += record.charged();
  return formatByteSize(sum);
}

QString TrafficUsageController::today() const {
  const QDate today = dayOf(std::chrono::system_clock::to_time_t(m_clock()));
  return chargedWhere([=](QDate day) { return day == today; });
}

QString TrafficUsageController::thisMonth() const {
  const QDate today = dayOf(std::chrono::system_clock::to_time_t(m_clock()));
  return chargedWhere([=](QDate day) { return day.year() == today.year() && day.month() == today.month(); });
}

QString TrafficUsageController::remaining() const {
  const auto &plan = m_services.state.accountSubscriptionProvider.read();
  return formatGigabytes(plan ? remainingBytes(*plan) : 0);
}

QString TrafficUsageController::total() const {
  const auto &plan = m_services.state.accountSubscriptionProvider.read();
  return formatGigabytes(plan ? plan->transferEnable : 0);
}

void TrafficUsageController::refresh() {
  if (loading()) return;
  m_isAskedFor = true;
  m_view.requestReload();
  detach(refreshPlan());
}

QCoro::Task<> TrafficUsageController::refreshPlan() {
  const auto done = co_await m_loading.during(m_exists, m_refreshSubscription());
  if (done.failure)
    reportApiFailure(m_services.toasts, qtTrId("refreshSubscription"), done.failure);
  else if (!*done.value)
    m_services.toasts.show(qtTrId("requestFailed"));
}

QCoro::Task<> TrafficUsageController::load(Wanted wanted) {
  const bool isAskedFor = std::exchange(m_isAskedFor, false);
  const auto fetch = [this](Wanted stillWanted) {
    return fetchTrafficLog(m_api, m_services.state.sessionProvider.read(), stillWanted);
  };
  const auto loaded = co_await m_loading.during(m_exists, m_log.run(fetch, wanted, isAskedFor));
  if (loaded.failure) m_isAskedFor |= isAskedFor;
  if (failureAs<SupersededRequest>(loaded.failure)) co_return;
  m_failed = !loaded.value;
  if (m_failed) appLog("load XBoard traffic details failed: " + failureText(loaded.failure), LogLevel::warning);
  show(loaded.value.value_or(m_records));
  if (loaded.failure) std::rethrow_exception(loaded.failure);
}

void TrafficUsageController::show(Log records) {
  m_isLoaded = true;
  QStringList rows;
  for (qsizetype row = 0; row < records.size(); ++row) rows << QString::number(row);
  if (records.size() < m_records.size()) m_rows.setNames(rows);  // none may ask for a record that is gone
  m_records = std::move(records);
  m_rows.setNames(rows);
  emit changed();
}

void TrafficUsageController::forget() {
  m_log.reset();
  show({});
  m_isLoaded = m_failed = m_isAskedFor = false;
  emit changed();
}

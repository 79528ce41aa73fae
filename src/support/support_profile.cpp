#include "support_profile.h"

#include <QCoreApplication>
#include <QDateTime>

#include "app_state.h"
#include "app_version.h"
#include "read_file.h"
#include "subscription_status.h"

bool SupportProfile::operator==(const SupportProfile &) const = default;

SupportProfile currentSupportProfile(const AppState &state) {
  const auto &signedIn = state.sessionProvider.read();
  std::optional<SignedInSession> session;
  if (signedIn) {
    session = *signedIn;
    session->subscription = state.accountSubscriptionProvider.read().value_or(signedIn->subscription);
  }
  return buildSupportSummary(session ? &*session : nullptr, QCoreApplication::applicationVersion(),
                             state.offlineModeProvider.read());
}

static QString gigabytes(qint64 bytes) { return QString::number(double(bytes) / (1 << 30), 'f', 2); }

static std::optional<QString> emailOf(const AccountSubscription &subscription) {
  const QString email = subscription.email.value_or(QString()).trimmed();
  return email.isEmpty() ? std::nullopt : std::optional(email);
}

static QString ownerKeyOf(const SignedInSession &session) {
  if (const auto email = emailOf(session.subscription)) return "email:" + email->toLower();
  return "account:" + session.subscription.uuid.value_or(session.authData);
}

static Json orEmpty(const std::optional<qint64> &limit) { return limit ? Json(*limit) : Json(""); }

static QString planNameOf(const AccountSubscription &subscription) {
  return subscription.plan ? subscription.plan->name.value_or(QString()) : QString();
}

SupportProfile buildSupportSummary(const SignedInSession *session, const QString &version, bool isOffline) {
  SupportProfile profile{.ownerKey = "guest",
                         .data = {{"logged_in", session != nullptr},
                                  {"platform", "macOS"},
                                  {"app_version", shownVersion(version)},
                                  {"offline_mode", isOffline}}};
  if (!session) return profile;

  const AccountSubscription &plan = session->subscription;
  profile.ownerKey = ownerKeyOf(*session);
  profile.email = emailOf(plan);
  profile.summary = buildSupportSummaryText(plan, version);
  const auto end =
      plan.expiredAt ? std::optional(QDateTime::fromSecsSinceEpoch(*plan.expiredAt, Qt::UTC)) : std::nullopt;
  profile.data.update(Json{{"plan", planNameOf(plan)},
                           {"plan_id", plan.planId.value_or(0)},
                           {"traffic_used_bytes", plan.upload + plan.download},
                           {"traffic_total_bytes", plan.transferEnable},
                           {"traffic_remaining_bytes", remainingBytes(plan)},
                           {"traffic_used_gb", gigabytes(plan.upload + plan.download)},
                           {"traffic_total_gb", gigabytes(plan.transferEnable)},
                           {"expires_at", end ? end->toString(Qt::ISODateWithMs) : "unlimited"},
                           {"expired", end && *end < QDateTime::currentDateTimeUtc()},
                           {"device_limit", orEmpty(plan.deviceLimit)},
                           {"speed_limit_mbps", orEmpty(plan.speedLimit)}});
  return profile;
}

QString buildSupportSummaryText(const AccountSubscription &subscription, const QString &version) {
  const Json texts = parseJson(readFile(":/Tarsil/Support/support_summary.json").value());
  const auto text = [&](const char *key) { return jsonToText(texts[key]); };
  const QString plan = planNameOf(subscription).trimmed();
  QString end = text("noEnd");
  if (subscription.expiredAt) {
    const QDateTime moment = QDateTime::fromSecsSinceEpoch(*subscription.expiredAt);
    end = moment.toString("yyyy-MM-dd HH:mm ") + moment.timeZoneAbbreviation();
  }
  return text("text").arg(emailOf(subscription).value_or(text("noEmail")), plan.isEmpty() ? text("noPlan") : plan,
                          gigabytes(subscription.upload + subscription.download),
                          gigabytes(subscription.transferEnable), gigabytes(remainingBytes(subscription)), end,
                          shownVersion(version));
}

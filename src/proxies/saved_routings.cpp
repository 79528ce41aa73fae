#include "saved_routings.h"

#include "account_keys.h"
#include "preferences.h"

static QString keyOf(const QString &prefix, const Json &identity) {
  return prefix + sha256Hex(QString::fromUtf8(dumpJson(identity)));
}

static QString profileBindingKey(const Profile &profile) {
  return keyOf("xboard.local_routing.profile.v1.",
               Json::array({profile.id, profile.url.isEmpty() ? Json() : Json(profile.url)}));
}

static QString prefixed(const QString &prefix, const QString &text) {
  return text.isEmpty() ? QString() : prefix + text;
}

QString localRoutingAccountKey(const AccountSubscription &account) {
  const QString email = account.email.value_or(QString()).trimmed().toLower();
  const QString url = account.subscribeUrl.value_or(QUrl()).toString(QUrl::FullyEncoded);
  const auto planId = account.planId ? account.planId : account.plan.value_or(AccountPlan()).id;

  QString who = prefixed("uuid:", account.uuid.value_or(QString()).trimmed());
  if (who.isEmpty()) who = prefixed("email:", email);
  const QString plan = planId ? "plan:" + QString::number(*planId) : prefixed("url:", url);
  if (who.isEmpty() || plan.isEmpty()) return {};
  return keyOf("xboard.local_routing.v1.", Json::array({who, plan}));
}

static Json toJson(const SavedRouting &routing) {
  return {{"version", 1},
          {"mode", routing.mode},
          {"selected_map", routing.selectedMap},
          {"current_group_name", routing.groupName.isEmpty() ? Json() : Json(routing.groupName)}};
}

// Throws unless it understands all of it.
static SavedRouting routingFrom(const Json &json) {
  static const QStringList known{"version", "mode", "selected_map", "current_group_name"};
  const auto refuseIf = [](bool isWrong) {
    if (isWrong) throw FormatError("Invalid routing snapshot");
  };
  refuseIf(json.at("version") != 1);
  for (const auto &member : json.items()) refuseIf(!known.contains(QString::fromStdString(member.key())));
  const SavedRouting routing{
      .mode = fromJson<Mode>(json.at("mode")),
      .groupName = fromJson<std::optional<QString>>(json.value("current_group_name", Json())).value_or(QString()),
      .selectedMap = fromJson<SelectedMap>(json.at("selected_map"))};
  for (const auto &[group, member] : routing.selectedMap) refuseIf(group.trimmed().isEmpty());
  return routing;
}

std::optional<SavedRouting> SavedRoutings::read(const QString &accountKey) const {
  if (m_latest.contains(accountKey)) return m_latest[accountKey];
  try {
    return routingFrom(parseJson(m_preferences.readOr(accountKey, QString()).toUtf8()));
  } catch (const std::exception &) {
    return {};
  }
}

QCoro::Task<> SavedRoutings::write(QString accountKey, SavedRouting routing) {
  m_latest[accountKey] = routing;
  return m_preferences.write(accountKey, QString::fromUtf8(dumpJson(toJson(routing))));
}

bool SavedRoutings::isBoundTo(const QString &accountKey, const Profile &profile) const {
  return !accountKey.isEmpty() && m_preferences.readOr(profileBindingKey(profile), QString()) == accountKey;
}

QCoro::Task<> SavedRoutings::bindTo(QString accountKey, Profile profile) {
  return m_preferences.write(profileBindingKey(profile), accountKey);
}

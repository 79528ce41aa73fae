#include "profiles.h"

PlainFields SubscriptionInfo::fields() {
  static const auto list = plainFields(Field{"upload", &SubscriptionInfo::upload}.orKey("Upload"),
                                       Field{"download", &SubscriptionInfo::download}.orKey("Download"),
                                       Field{"total", &SubscriptionInfo::total}.orKey("Total"),
                                       Field{"expire", &SubscriptionInfo::expire}.orKey("Expire"));
  return list;
}

PlainFields Profile::fields() {
  static const auto list =
      plainFields(Field{"id", &Profile::id}.id().required(), Field{"label", &Profile::label},
                  Field{"currentGroupName", &Profile::currentGroupName}, Field{"url", &Profile::url},
                  Field{"lastUpdateDate", &Profile::lastUpdateDate},
                  Field{"autoUpdateDuration", &Profile::autoUpdateDuration}.required(),
                  Field{"subscriptionInfo", &Profile::subscriptionInfo}, Field{"autoUpdate", &Profile::autoUpdate},
                  Field{"selectedMap", &Profile::selectedMap}, Field{"unfoldSet", &Profile::unfoldSet},
                  Field{"overwriteType", &Profile::overwriteType}, Field{"scriptId", &Profile::scriptId}.id(),
                  Field{"matchTarget", &Profile::matchTarget}, Field{"order", &Profile::order});
  return list;
}

PlainFields Script::fields() {
  static const auto list =
      plainFields(Field{"id", &Script::id}.id().required(), Field{"label", &Script::label}.required(),
                  Field{"lastUpdateTime", &Script::lastUpdateTime}.required());
  return list;
}

bool SubscriptionInfo::operator==(const SubscriptionInfo &) const = default;
bool Profile::operator==(const Profile &) const = default;
bool Script::operator==(const Script &) const = default;

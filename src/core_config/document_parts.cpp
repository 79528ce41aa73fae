#include "document_parts.h"

#include "record.h"

static FormatError wrongKind(const char *key, const char *expected) {
  return FormatError(QStringLiteral("\"%1\" in the profile is no %2").arg(key, expected));
}

Json *valueIn(Json &map, const char *key) {
  const auto found = map.find(key);
  return found == map.end() || found->is_null() ? nullptr : &*found;
}

Json *mapIn(Json &map, const char *key) {
  Json *value = valueIn(map, key);
  if (value && !value->is_object()) throw wrongKind(key, "map");
  return value;
}

Json *listIn(Json &map, const char *key) {
  Json *value = valueIn(map, key);
  if (value && !value->is_array()) throw wrongKind(key, "list");
  return value;
}

QStringList textsIn(Json &map, const char *key) {
  const Json *list = listIn(map, key);
  if (!list) return {};
  if (!std::all_of(list->begin(), list->end(), [](const Json &item) { return item.is_string(); }))
    throw wrongKind(key, "list of texts");
  return fromJson<QStringList>(*list);
}

QString textIn(const Json &map, const char *key) {
  const auto found = map.find(key);
  return found != map.end() && found->is_string() ? jsonToText(*found) : QString();
}

QString plainText(const Json &value) {
  return value.is_string() ? jsonToText(value) : QString::fromUtf8(dumpJson(value));
}

bool hasRuleSet(Json &document, const QString &name) {
  const Json *providers = mapIn(document, "rule-providers");
  return providers && providers->contains(name.trimmed().toStdString());
}

Json &madeMapIn(Json &map, const char *key) {
  Json *value = mapIn(map, key);
  return value ? *value : map[key] = Json::object();
}

Json &madeListIn(Json &map, const char *key) {
  Json *value = listIn(map, key);
  return value ? *value : map[key] = Json::array();
}

static void expectShallow(const Json &value, int levels) {
  if (!value.is_structured()) return;
  if (levels == 0) throw FormatError("the profile is nested too deeply");
  for (const Json &part : value) expectShallow(part, levels - 1);
}

void expectProfile(Json &profile) {
  if (profile.is_null()) profile = Json::object();
  if (!profile.is_object()) throw FormatError("the profile is no map");
  expectShallow(profile, 100);
}

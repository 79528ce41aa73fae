#include "legacy_config.h"

#include "legacy_rule.h"
#include "read_file.h"
#include "replace_file.h"

namespace {

// An absent member reads as null, and so do those of an absent object.
Json member(const Json &object, const char *key) {
  if (object.is_null()) return {};
  if (!object.is_object()) throw FormatError("an object with the member " + QLatin1String(key) + " is expected");
  const auto found = object.find(key);
  return found == object.end() ? Json() : *found;
}

Json objectMember(const Json &object, const char *key) {
  Json value = member(object, key);
  if (!value.is_null() && !value.is_object()) throw FormatError(QLatin1String(key) + " must be an object");
  return value;
}

Json listMember(const Json &object, const char *key) {
  Json value = member(object, key);
  if (value.is_null()) return Json::array();
  if (!value.is_array()) throw FormatError(QLatin1String(key) + " must be a list");
  return value;
}

std::optional<QString> textMember(const Json &object, const char *key) {
  return fromJson<std::optional<QString>>(member(object, key));
}

// Gives the sections their present names.
void renameSections(Json &config) {
  const bool hasVpn = !objectMember(config, "vpnProps").is_null();
  if (Json access = objectMember(config, "accessControl"); !access.is_null()) {
    access["enable"] = member(config, "isAccessControl");
    if (hasVpn) config["vpnProps"]["accessControl"] = access;
  }
  if (hasVpn) config["vpnProps"]["accessControlProps"] = member(config["vpnProps"], "accessControl");

  config["davProps"] = member(config, "dav");
  Json appSetting = objectMember(config, "appSetting");
  appSetting["restoreStrategy"] = member(appSetting, "recoveryStrategy");
  config["appSettingProps"] = appSetting;
  config["proxiesStyleProps"] = member(config, "proxiesStyle");
}

class Conversion {
 public:
  Conversion(LegacyIds ids, IdGenerator &newIds, const AppPaths &paths) : m_newIds(newIds), m_paths(paths) {
    m_result.ids = std::move(ids);
  }

  LegacyConversion run(Json config) {
    renameSections(config);
    Json scripts = listMember(config, "scripts");
    if (scripts.empty()) scripts = listMember(objectMember(config, "scriptProps"), "scripts");
    for (const Json &script : scripts) addScript(script);
    for (const Json &rule : listMember(config, "rules")) addRule(rule, {});
    for (const Json &profile : listMember(config, "profiles")) addProfile(profile);
    config["currentProfileId"] = knownId(textMember(config, "currentProfileId"));
    m_result.data.configMap.value = std::move(config);
    return std::move(m_result);
  }

 private:
  qint64 idOf(const QString &oldId) {
    if (!m_result.ids.contains(oldId)) m_result.ids.insert(oldId, m_newIds.nextId());
    return m_result.ids.value(oldId);
  }

  std::optional<qint64> knownId(const std::optional<QString> &oldId) const {
    const qint64 *id = oldId ? m_result.ids.find(*oldId) : nullptr;
    return id ? std::optional(*id) : std::nullopt;
  }

  void addScript(const Json &script) {
    const auto id = textMember(script, "id"), content = textMember(script, "content"),
               label = textMember(script, "label");
    if (!id || !content || !label) return;
    const qint64 newId = idOf(*id);
    m_result.scriptFiles.insert(m_paths.overrideScriptPath(newId), *content);
    m_result.data.scripts.append({.id = newId, .label = *label, .lastUpdateTime = QDateTime::currentDateTime()});
  }

  void addRule(const Json &rule, ProfileRuleLink link) {
    const auto id = textMember(rule, "id");
    if (!id) throw FormatError("a rule has no id");
    link.ruleId = idOf(*id);
    m_result.data.rules.append(parseLegacyRuleLine(textMember(rule, "value").value_or(QString()), link.ruleId));
    m_result.data.links.append(link);
  }

  void addProfile(Json profile) {
    const auto oldId = textMember(profile, "id");
    if (!oldId) return;
    const qint64 id = idOf(*oldId);
    profile["id"] = id;
    if (const Json overwrite = objectMember(profile, "overwrite"); !overwrite.is_null()) {
      addRulesOf(id, objectMember(overwrite, "standardOverwrite"));
      if (const Json script = objectMember(overwrite, "scriptOverwrite"); !script.is_null())
        profile["scriptId"] = knownId(textMember(script, "scriptId"));
      profile["overwriteType"] = member(overwrite, "type");
    }
    m_result.profileFiles.insert(m_paths.profileConfigPath(id),
                                 m_paths.profilesDirectoryPath() + '/' + *oldId + ".yaml");
    m_result.data.profiles.append(fromJson<Profile>(profile));
  }

  void addRulesOf(qint64 profileId, const Json &overwrite) {
    for (const Json &rule : listMember(overwrite, "addedRules"))
      addRule(rule, {.profileId = profileId, .scene = RuleScene::added});
    for (const Json &oldId : listMember(overwrite, "disabledRuleIds"))
      if (const auto id = knownId(fromJson<QString>(oldId)))
        m_result.data.links.append({.profileId = profileId, .ruleId = *id, .scene = RuleScene::disabled});
  }

  IdGenerator &m_newIds;
  const AppPaths &m_paths;
  LegacyConversion m_result;
};

}  // namespace

LegacyConversion convertLegacyConfig(Json config, LegacyIds ids, IdGenerator &newIds, const AppPaths &paths) {
  return Conversion(std::move(ids), newIds, paths).run(std::move(config));
}

void writeLegacyFiles(const LegacyConversion &conversion) {
  for (const auto &[path, content] : conversion.scriptFiles) replaceFile(path, content.toUtf8());
  for (const auto &[path, oldPath] : conversion.profileFiles)
    if (const auto content = readFile(oldPath)) replaceFile(path, *content);
}

/*
 * Turns one line into a rule by taking the keyword from the front, then flags and target from the
 * back; what remains becomes the content or the provider.
 */
#include "legacy_rule.h"

static RuleAction actionOf(const QString &keyword) {
  for (const RuleAction action : valuesOf<RuleAction>())
    if (ruleKeyword(action) == keyword) return action;
  // A keyword that matches no action isn't an error.
  return RuleAction::DOMAIN_EXACT;
}

// Conditions and patterns may hold commas themselves, so the line is read from both ends.
Rule parseLegacyRuleLine(const QString &line, qint64 id) {
  QStringList tokens = line.split(',');
  Rule rule{.id = id, .ruleAction = actionOf(tokens.takeFirst().trimmed())};
  for (; !tokens.isEmpty(); tokens.removeLast()) {
    const QString token = tokens.last().trimmed();
    if (token == "no-resolve")
      rule.noResolve = true;
    else if (token == "src")
      rule.src = true;
    else if (!token.isEmpty())
      break;
  }
  if (tokens.isEmpty()) {
    rule.ruleTarget = "DIRECT";
    return rule;
  }
  const QString target = tokens.takeLast().trimmed();
  (rule.ruleAction == RuleAction::SUB_RULE ? rule.subRule : rule.ruleTarget) = target;
  // Puts back the commas that split took: "AND,((NETWORK,UDP),(DST-PORT,443)),REJECT" leaves
  // "((NETWORK,UDP),(DST-PORT,443))".
  const QString content = tokens.join(',').trimmed();
  if (!content.isEmpty()) (rule.ruleAction == RuleAction::RULE_SET ? rule.ruleProvider : rule.content) = content;
  return rule;
}

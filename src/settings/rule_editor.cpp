#include "rule_editor.h"

#include <QRegularExpression>

#include "rule_lines.h"

namespace {

using enum RuleAction;

// Where a rule of this type keeps what it matches, and where that goes.
std::optional<QString> &contentOf(Rule &rule) { return rule.ruleAction == RULE_SET ? rule.ruleProvider : rule.content; }
std::optional<QString> &targetOf(Rule &rule) { return rule.ruleAction == SUB_RULE ? rule.subRule : rule.ruleTarget; }

QString errorIn(const QString &text, const char *label, bool mayBeEmpty, bool mayHoldCommas) {
  if (text.isEmpty() && !mayBeEmpty) return qtTrId("emptyTip").arg(qtTrId(label));
  if (text.contains(',') && !mayHoldCommas) return qtTrId("commaTip").arg(qtTrId(label));
  return {};
}

}  // namespace

RuleEditor::RuleEditor(const Rule &rule, bool isNew)
    : m_isNew(isNew),
      m_rule(rule),
      m_firstAction(m_rule.ruleAction),
      m_content(contentOf(m_rule).value_or(QString())),
      m_target(targetOf(m_rule).value_or(QString())) {}

// Those that need more than one line of their own come only from older versions, and are kept.
QVariantList RuleEditor::types() const {
  QVariantList types;
  for (const RuleAction action : valuesOf<RuleAction>()) {
    const bool isOffered = action != RULE_SET && action != SUB_RULE && action != MATCH;
    if (isOffered || action == m_firstAction)
      types.append(QVariantMap{{"value", ruleKeyword(action)}, {"text", ruleKeyword(action)}});
  }
  return types;
}

void RuleEditor::setType(const QString &keyword) {
  for (const RuleAction action : valuesOf<RuleAction>())
    if (ruleKeyword(action) == keyword) m_rule.ruleAction = action;
  emit changed();
}

QStringList RuleEditor::flags() const {
  QStringList flags;
  if (m_rule.src) flags.append("src");
  if (m_rule.noResolve) flags.append("no-resolve");
  return flags;
}

void RuleEditor::toggleFlag(const QString &flag) {
  bool &isOn = flag == "src" ? m_rule.src : m_rule.noResolve;
  isOn = !isOn;
  emit changed();
}

bool RuleEditor::takesFlags() const { return takesRuleFlags(m_rule.ruleAction); }

QString RuleEditor::contentError() const {
  const bool isDomain =
      m_rule.ruleAction == DOMAIN_EXACT || m_rule.ruleAction == DOMAIN_SUFFIX || m_rule.ruleAction == DOMAIN_KEYWORD;
  Rule typed = rule().value<Rule>();
  const QString content = contentOf(typed).value_or(QString());
  // The copied address of a page would match nothing, nor would two domains.
  static const QRegularExpression inNoDomain("[/:*\\s]", QRegularExpression::UseUnicodePropertiesOption);
  if (isDomain && content.contains(inNoDomain)) return qtTrId("bypassDomainInvalid");
  return errorIn(content, "content", m_rule.ruleAction == MATCH, mayHoldCommas(m_rule.ruleAction));
}

QString RuleEditor::targetError() const { return errorIn(m_target.trimmed(), "ruleTarget", false, false); }

QVariant RuleEditor::rule() const {
  Rule rule = m_rule;
  rule.content.reset();
  rule.ruleProvider.reset();
  rule.subRule.reset();
  rule.ruleTarget.reset();
  QString content = m_content.trimmed();
  if (rule.ruleAction == DOMAIN_EXACT || rule.ruleAction == DOMAIN_SUFFIX) {
    // People write "*.a.test" for all hosts of a domain. The core would look for a host with that very name.
    static const QRegularExpression allHosts("^[*+]?\\."), end("\\.$");
    if (content.contains(allHosts)) rule.ruleAction = DOMAIN_SUFFIX;
    content.remove(allHosts).remove(end);
  } else if (rule.ruleAction == DOMAIN_KEYWORD) {
    static const QRegularExpression wildcards("^\\*+|\\*+$");
    content.remove(wildcards);
  }
  if (!content.isEmpty()) contentOf(rule) = content;
  targetOf(rule) = m_target.trimmed();
  return QVariant::fromValue(rule);
}

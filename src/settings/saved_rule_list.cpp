#include "saved_rule_list.h"

enum Role { ruleIdRole = Qt::UserRole, keywordRole, matchRole, targetRole, enabledRole };

QHash<int, QByteArray> SavedRuleList::roleNames() const {
  return {{ruleIdRole, "ruleId"},
          {keywordRole, "keyword"},
          {matchRole, "match"},
          {targetRole, "target"},
          {enabledRole, "active"}};
}

QVariant SavedRuleList::data(const QModelIndex &index, int role) const {
  const auto &[rule, enabled] = m_rules[index.row()];
  switch (role) {
    case ruleIdRole:
      return QString::number(rule.id);
    case keywordRole:
      return ruleKeyword(rule.ruleAction);
    case matchRole:
      return (rule.ruleAction == RuleAction::RULE_SET ? rule.ruleProvider : rule.content).value_or(QString()).trimmed();
    case targetRole:
      return (rule.ruleAction == RuleAction::SUB_RULE ? rule.subRule : rule.ruleTarget).value_or(QString());
    case enabledRole:
      return enabled;
    default:
      return {};
  }
}

void SavedRuleList::startAnew(const QList<SavedRule> &rules) {
  beginResetModel();
  m_rules = rules;
  endResetModel();
}

void SavedRuleList::setRules(const QList<SavedRule> &rules) {
  const auto isSame = [](const SavedRule &one, const SavedRule &other) { return one.rule.id == other.rule.id; };
  const auto [oldFirst, newFirst] =
      std::mismatch(m_rules.cbegin(), m_rules.cend(), rules.cbegin(), rules.cend(), isSame);
  const auto [oldLast, newLast] = std::mismatch(m_rules.crbegin(), std::make_reverse_iterator(oldFirst),
                                                rules.crbegin(), std::make_reverse_iterator(newFirst), isSame);
  const qsizetype first = newFirst - rules.cbegin();
  const qsizetype oldCount = oldLast.base() - oldFirst;
  const qsizetype newCount = newLast.base() - newFirst;

  // All between the first and the last difference is the same but for one rule that has gone from one end to the other.
  const bool isMoveable = oldCount == newCount && oldCount > 1;
  if (isMoveable && std::equal(oldFirst + 1, oldLast.base(), newFirst, isSame))
    moveRow(first, first + oldCount - 1);
  else if (isMoveable && std::equal(oldFirst, oldLast.base() - 1, newFirst + 1, isSame))
    moveRow(first + oldCount - 1, first);
  else
    replaceRows(first, oldCount, rules.mid(first, newCount));

  for (qsizetype row = 0; row < rules.size(); ++row) {
    if (m_rules[row] == rules[row]) continue;
    m_rules[row] = rules[row];
    emit dataChanged(index(int(row)), index(int(row)));
  }
}

void SavedRuleList::moveRow(qsizetype from, qsizetype to) {
  // Qt counts the place before the row is taken out.
  beginMoveRows({}, int(from), int(from), {}, int(to > from ? to + 1 : to));
  m_rules.move(from, to);
  endMoveRows();
}

void SavedRuleList::replaceRows(qsizetype first, qsizetype count, const QList<SavedRule> &rules) {
  if (count > 0) {
    beginRemoveRows({}, int(first), int(first + count) - 1);
    m_rules.remove(first, count);
    endRemoveRows();
  }
  if (rules.isEmpty()) return;
  beginInsertRows({}, int(first), int(first + rules.size()) - 1);
  m_rules = m_rules.mid(0, first) + rules + m_rules.mid(first);
  endInsertRows();
}

#pragma once

#include <QAbstractListModel>

#include "records/rules.h"

struct SavedRule {
  Rule rule;
  bool enabled = true;
  bool operator==(const SavedRule &) const = default;
};

// The user's rules as a list shows them. There may be thousands, so a new list changes only the rows that differ, and
// the view stays where it was scrolled to.
class SavedRuleList : public QAbstractListModel {
  Q_OBJECT
 public:
  // `ruleId`, `keyword`, `match` (empty for all traffic), `target`, `enabled`.
  QHash<int, QByteArray> roleNames() const override;
  int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_rules.size()); }
  QVariant data(const QModelIndex &index, int role) const override;

  const QList<SavedRule> &rules() const { return m_rules; }
  void setRules(const QList<SavedRule> &rules);
  // For another scope, which begins at its start.
  void startAnew(const QList<SavedRule> &rules);

 private:
  void moveRow(qsizetype from, qsizetype to);
  void replaceRows(qsizetype first, qsizetype count, const QList<SavedRule> &rules);

  QList<SavedRule> m_rules;
};

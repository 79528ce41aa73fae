#pragma once

#include <QQmlEngine>

#include "records/rules.h"

// What RuleEditorDialog edits: a rule of the user's. The dialog is answered with the rule, a Rule.
class RuleEditor : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  Q_PROPERTY(bool isNew MEMBER m_isNew CONSTANT FINAL)
  // Each has a `text`, which is its `value` too.
  Q_PROPERTY(QVariantList types READ types CONSTANT FINAL)
  Q_PROPERTY(QString type READ type WRITE setType NOTIFY changed FINAL)
  Q_PROPERTY(QString content MEMBER m_content NOTIFY changed FINAL)
  Q_PROPERTY(QString target MEMBER m_target NOTIFY changed FINAL)
  // Of the two that only some types take, "src" and "no-resolve", those that are on.
  Q_PROPERTY(QStringList flags READ flags NOTIFY changed FINAL)
  Q_PROPERTY(bool takesFlags READ takesFlags NOTIFY changed FINAL)
  // What is wrong, or nothing.
  Q_PROPERTY(QString contentError READ contentError NOTIFY changed FINAL)
  Q_PROPERTY(QString targetError READ targetError NOTIFY changed FINAL)

 public:
  RuleEditor(const Rule &rule, bool isNew);

  QVariantList types() const;
  QString type() const { return ruleKeyword(m_rule.ruleAction); }
  void setType(const QString &keyword);
  QStringList flags() const;
  bool takesFlags() const;
  QString contentError() const;
  QString targetError() const;

  Q_INVOKABLE void toggleFlag(const QString &flag);
  Q_INVOKABLE QVariant rule() const;

 signals:
  void changed();

 private:
  const bool m_isNew;
  Rule m_rule;
  const RuleAction m_firstAction;
  QString m_content;
  QString m_target;
};

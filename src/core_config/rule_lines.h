#pragma once

#include <QSet>

#include "json.h"
#include "records/rules.h"

// The lines under "rules" in the core's document, such as "DOMAIN-SUFFIX,example.com,Proxy". The first that fits a
// connection decides where it goes.

QString ruleToLine(const Rule &rule);

// Whether "src" and "no-resolve" mean anything to rules of this type.
bool takesRuleFlags(RuleAction action);
// Whether the core finds the target behind a value that has commas itself.
bool mayHoldCommas(RuleAction action);

// The part of the line that names where the connections go; empty if none does.
QStringView ruleTarget(const QString &line);
QString withRuleTarget(QString line, const QString &target);

// Where the first MATCH line sends all that fits no rule; empty if there is none.
QString matchTarget(const QStringList &lines);

// Targets that the core always has.
const QStringList &builtInTargets();

// Whether nothing has that name, in whatever case; "MATCH" means the target of the last rule.
bool isMissingTarget(const QString &target, const QSet<QString> &knownTargets);

struct RepairedRules {
  QStringList lines;
  int replacedCount = 0;
};

// Points lines whose target doesn't exist, which the core would refuse, to that of the profile's own MATCH line.
RepairedRules replaceMissingRuleTargets(const QStringList &lines, const QSet<QString> &knownTargets,
                                        const QStringList &profileLines);

// Puts the lines first that keep local traffic away from the proxy. No line stands there twice.
QStringList defaultLocalDirectRules(const QStringList &lines);

// Through which node or group the traffic leaves in the end that fits no rule; empty if it isn't known. A node may dial
// through another one.
QString resolveMatchRuleExit(const QStringList &lines, Json &document);

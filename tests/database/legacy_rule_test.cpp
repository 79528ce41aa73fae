#include "legacy_rule.h"

#include <QTest>

class LegacyRuleTest : public QObject {
  Q_OBJECT
 private slots:
  void keepsAllOfTheRule_data() {
    QTest::addColumn<QString>("line");
    QTest::addColumn<Rule>("rule");
    const auto add = [](const char *line, const Rule &rule) { QTest::newRow(line) << line << rule; };
    add("DOMAIN-SUFFIX,example.com,DIRECT,no-resolve",
        {.ruleAction = RuleAction::DOMAIN_SUFFIX, .content = "example.com", .ruleTarget = "DIRECT", .noResolve = true});
    add("IP-CIDR, 10.0.0.0/8 , Proxy, src, no-resolve,", {.ruleAction = RuleAction::IP_CIDR,
                                                          .content = "10.0.0.0/8",
                                                          .ruleTarget = "Proxy",
                                                          .noResolve = true,
                                                          .src = true});
    add("RULE-SET,myset,Proxy", {.ruleAction = RuleAction::RULE_SET, .ruleTarget = "Proxy", .ruleProvider = "myset"});
    add("SUB-RULE,(NETWORK,tcp),sub1",
        {.ruleAction = RuleAction::SUB_RULE, .content = "(NETWORK,tcp)", .subRule = "sub1"});
    add("AND,((DOMAIN,a.example),(NETWORK,UDP)),REJECT",
        {.ruleAction = RuleAction::AND, .content = "((DOMAIN,a.example),(NETWORK,UDP))", .ruleTarget = "REJECT"});
    add("DOMAIN-REGEX,^a{1,3}$,Proxy",
        {.ruleAction = RuleAction::DOMAIN_REGEX, .content = "^a{1,3}$", .ruleTarget = "Proxy"});
    add("DOMAIN,src,Proxy", {.content = "src", .ruleTarget = "Proxy"});
    add("MATCH,DIRECT", {.ruleAction = RuleAction::MATCH, .ruleTarget = "DIRECT"});
    add("FOO,bar,baz", {.content = "bar", .ruleTarget = "baz"});
    add("GEOIP,src", {.ruleAction = RuleAction::GEOIP, .ruleTarget = "DIRECT", .src = true});
    add("", {.ruleTarget = "DIRECT"});
  }
  void keepsAllOfTheRule() {
    QFETCH(QString, line);
    QFETCH(Rule, rule);
    QCOMPARE(toText(parseLegacyRuleLine(line, 0)), toText(rule));
  }
};
QTEST_GUILESS_MAIN(LegacyRuleTest)
#include "legacy_rule_test.moc"

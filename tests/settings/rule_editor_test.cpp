#include "rule_editor.h"

#include <QTest>

#include "rule_lines.h"

class RuleEditorTest : public QObject {
  Q_OBJECT
 private slots:
  void makesOnlyRulesThatMatch_data() {
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("line");  // empty if it is refused
    const auto row = [](const char *type, const char *typed, const char *line) {
      QTest::addRow("%s %s", type, typed) << type << typed << line;
    };
    row("DOMAIN", " a.test. ", "DOMAIN,a.test,DIRECT");
    row("DOMAIN", "*.a.test", "DOMAIN-SUFFIX,a.test,DIRECT");
    row("DOMAIN", "a.test b.test", "");
    row("DOMAIN-SUFFIX", "a*.test", "");
    row("DOMAIN-KEYWORD", "*google*", "DOMAIN-KEYWORD,google,DIRECT");
    row("DOMAIN-KEYWORD", "*", "");
    row("DOMAIN-KEYWORD", "https://a.test/", "");
    row("PROCESS-NAME", "My App", "PROCESS-NAME,My App,DIRECT");
  }
  void makesOnlyRulesThatMatch() {
    QFETCH(const QString, type);
    QFETCH(const QString, typed);
    QFETCH(const QString, line);
    RuleEditor editor({.ruleTarget = "DIRECT"}, true);
    editor.setType(type);
    editor.setProperty("content", typed);
    QCOMPARE(editor.contentError().isEmpty(), !line.isEmpty());
    if (!line.isEmpty()) QCOMPARE(ruleToLine(editor.rule().value<Rule>()), line);
  }
};
QTEST_GUILESS_MAIN(RuleEditorTest)
#include "rule_editor_test.moc"

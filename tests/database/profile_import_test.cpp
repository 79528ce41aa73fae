#include "profile_import.h"

#include <QTest>

#include "../foundation/result_of.h"
#include "database_file.h"
#include "rules_dao.h"

class ProfileImportTest : public QObject {
  Q_OBJECT
 private slots:
  void makesRoomForWhatComesAndKeepsWhatIsAnAccounts() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const RulesDao rules(database);
    resultOf(rules.addedRules(1).read());
    file.run(R"(
      INSERT INTO profiles VALUES (1, 'Old', NULL, '', NULL, 'standard', NULL, NULL, 0, NULL, 1, '{}', '[]', 0);
      INSERT INTO scripts VALUES (1, 'Old', 0);
      INSERT INTO proxy_groups (id, name, type) VALUES (1, 'Old', 'select');
      INSERT INTO rules (id, rule_action) VALUES (1, 'MATCH'), (2, 'MATCH');
      INSERT INTO profile_rule_mapping VALUES ('1_1_added', 1, 1, NULL, 'added', 'a0'),
        ('account:k_2_added', NULL, 2, 'k', 'added', 'a0'))");
    const QStringList before = file.content();

    resultOf(saveAllProfileData(database, {.proxyGroups = {{.id = 9}}}));  // groups alone are no reason
    QCOMPARE(file.content(), before);

    const MigrationData data{
        .rules = {{.id = 2, .content = "the account's"}, {.id = 3}, {.id = 4}, {.id = 5, .content = "without link"}},
        .scripts = {{.id = 6, .label = "New", .lastUpdateTime = QDateTime::fromSecsSinceEpoch(60)}},
        .profiles = {{.id = 7, .label = "New", .order = 3}},
        .links = {{.profileId = 7, .ruleId = 4, .scene = RuleScene::added},
                  {.ruleId = 3},
                  {.profileId = 7, .ruleId = 2, .scene = RuleScene::added},
                  {.accountKey = "k", .ruleId = 4, .scene = RuleScene::added}},
        .proxyGroups = {{.id = 9, .name = "B"}, {.id = 8, .name = "A"}}};
    resultOf(saveAllProfileData(database, data));

    QCOMPARE(file.run("SELECT id, label, \"order\" FROM profiles ORDER BY id"), (QStringList{"1|Old|0", "7|New|3"}));
    QCOMPARE(file.run("SELECT * FROM scripts"), QStringList("6|New|60"));
    QCOMPARE(file.run("SELECT name, \"order\" FROM proxy_groups ORDER BY 2"), (QStringList{"B|a0", "A|a1"}));
    QCOMPARE(file.run("SELECT id, rule_action, content FROM rules"),
             (QStringList{"2|MATCH|", "3|DOMAIN|", "4|DOMAIN|"}));
    QCOMPARE(file.run("SELECT id, \"order\" FROM profile_rule_mapping ORDER BY id"),
             (QStringList{"3|a1", "7_4_added|a0", "account:k_2_added|a0"}));
  }
};
QTEST_GUILESS_MAIN(ProfileImportTest)
#include "profile_import_test.moc"

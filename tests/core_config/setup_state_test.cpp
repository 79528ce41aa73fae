#include "setup_state.h"
#include "app_state.h"

#include <QTest>

#include "../database/database_file.h"
#include "../foundation/result_of.h"
#include "profiles_dao.h"
#include "records/settings.h"

class SetupStateTest : public QObject {
  Q_OBJECT
 private slots:
  void theProfilesTypeDecidesWhatCounts() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    resultOf(ScriptsDao(database).scriptById(5).read());  // makes the tables
    file.run(R"(
      INSERT INTO scripts VALUES (5, 'Mine', 0);
      INSERT INTO rules (id, rule_action, content) VALUES (1, 'DOMAIN', 'added'), (2, 'DOMAIN', 'custom');
      INSERT INTO profile_rule_mapping VALUES ('a', 7, 1, NULL, 'added', 'a'), ('b', 7, 2, NULL, 'custom', 'a');
      INSERT INTO proxy_groups (id, profile_id, name, type) VALUES (3, 7, 'Own', 'select');)");
    AppState state({.overrideDns = true, .patchClashConfig = {.dns = {.listen = "own"}}});
    const auto setupOf = [&](OverwriteType type, std::optional<qint64> scriptId = {}) {
      state.profilesProvider.set({{.id = 7,
                                   .lastUpdateDate = QDateTime::fromMSecsSinceEpoch(-1),
                                   .overwriteType = type,
                                   .scriptId = scriptId}});
      const SetupState setup = resultOf(buildSetupState(state, database, 7));
      QStringList parts;
      for (const Rule &rule : setup.rules + setup.addedRules) parts.append(*rule.content);
      for (const ProxyGroup &group : setup.proxyGroups) parts.append(group.name);
      if (setup.script) parts.append(setup.script->label);
      return parts.join(' ');
    };

    QCOMPARE(setupOf(OverwriteType::standard, 5), "added");
    QCOMPARE(setupOf(OverwriteType::custom, 5), "custom Own");
    QCOMPARE(setupOf(OverwriteType::script, 5), "Mine");
    QCOMPARE(setupOf(OverwriteType::script), "");

    const SetupState setup = resultOf(buildSetupState(state, database, 7));
    QCOMPARE(setup.profileLastUpdateDate, -1);
    QVERIFY(setup.overrideDns);
    QCOMPARE(setup.dns.listen, "own");

    QCOMPARE(resultOf(buildSetupState(state, database, 8)),
             (SetupState{.profileId = 8, .overrideDns = true, .dns = setup.dns}));
    QCOMPARE(resultOf(buildSetupState(state, database, {})), (SetupState{.overrideDns = true, .dns = setup.dns}));
  }
};
QTEST_GUILESS_MAIN(SetupStateTest)
#include "setup_state_test.moc"

#include "profiles_dao.h"

#include <QTest>

#include "../foundation/result_of.h"
#include "database_file.h"

class ProfilesDaoTest : public QObject {
  Q_OBJECT
 private slots:
  void profilesComeBackAsTheyWereStored() {
    const Profile empty{.id = 1};
    const Profile full{.id = 1999999999999999999,
                       .label = "Zürich 🚀",
                       .currentGroupName = "",
                       .url = "https://a.example/s?token=1",
                       .lastUpdateDate = QDateTime::fromMSecsSinceEpoch(-1500),
                       .autoUpdateDuration = std::chrono::hours(24),
                       .subscriptionInfo = SubscriptionInfo{1, 2, 5000000000000, 4},
                       .autoUpdate = false,
                       .selectedMap = {{"b", "2"}, {"a", "1"}},
                       .unfoldSet = {"b", "a"},
                       .overwriteType = OverwriteType::script,
                       .scriptId = 3,
                       .matchTarget = "Proxy",
                       .order = 7};
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const ProfilesDao profiles(database);

    resultOf(profiles.upsertProfile(empty));
    resultOf(profiles.upsertProfile(full));

    Profile read = full;
    read.lastUpdateDate = QDateTime::fromSecsSinceEpoch(-1);  // the fraction is dropped
    QCOMPARE(toText(resultOf(profiles.selectAllOrdered().read())), toText(QList{read, empty}));
    const QStringList stored{"1|||||standard|||0||1|{}|[]|",
                             "1999999999999999999|Zürich 🚀||https://a.example/s?token=1|-1|script|3|Proxy|86400000|"
                             R"({"upload":1,"download":2,"total":5000000000000,"expire":4}|0|{"b":"2","a":"1"}|)"
                             R"(["b","a"]|7)"};
    QCOMPARE(file.run("SELECT * FROM profiles ORDER BY id"), stored);
  }

  void theListKeepsItsOrder() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const ProfilesDao profiles(database);
    const auto ids = [&] {
      QList<qint64> ids;
      for (const Profile &profile : resultOf(profiles.selectAllOrdered().read())) ids.append(profile.id);
      return ids;
    };

    resultOf(profiles.replaceAll({{.id = 1}, {.id = 2}, {.id = 3}}));
    resultOf(profiles.replaceAll({{.id = 3}, {.id = 1}}));
    resultOf(profiles.upsertProfile({.id = 9}));
    resultOf(profiles.upsertProfile({.id = 8}));
    QCOMPARE(ids(), (QList<qint64>{3, 1, 8, 9}));  // those without an order stand last

    resultOf(profiles.deleteProfile(1));
    QCOMPARE(ids(), (QList<qint64>{3, 8, 9}));
    resultOf(profiles.replaceAll({}));
    QCOMPARE(ids(), QList<qint64>());
  }

  void readsScriptsAndGroupsOfAProfile() {
    const DatabaseFile file;
    AppDatabase database(file.paths());
    const auto groupsOf = [&](qint64 profile) {
      return resultOf(ProxyGroupsDao(database).groupsOfProfile(profile).read());
    };
    QVERIFY(groupsOf(7).isEmpty());
    file.run(R"(
      INSERT INTO scripts VALUES (5, 'Mine', 1700000000);
      INSERT INTO proxy_groups (id, profile_id, name, type, proxies, lazy, disable_u_d_p, interval, "order") VALUES
        (1, 7, 'Last', 'select', NULL, NULL, NULL, NULL, NULL), (2, 8, 'Foreign', 'select', NULL, NULL, NULL, NULL, 'a0'),
        (3, 7, 'Second', 'loadbalance', '[]', 1, 0, 300, 'a1'), (4, 7, 'First', 'url-test', '["x","y"]', 0, 1, 5, 'Zz'))");

    const QList<ProxyGroup> groups{{.profileId = 7,
                                    .id = 4,
                                    .name = "First",
                                    .type = GroupType::URLTest,
                                    .proxies = QStringList{"x", "y"},
                                    .interval = 5,
                                    .lazy = false,
                                    .disableUDP = true,
                                    .order = "Zz"},
                                   {.profileId = 7,
                                    .id = 3,
                                    .name = "Second",
                                    .type = GroupType::LoadBalance,
                                    .proxies = QStringList{},
                                    .interval = 300,
                                    .lazy = true,
                                    .disableUDP = false,
                                    .order = "a1"},
                                   {.profileId = 7, .id = 1, .name = "Last"}};
    QCOMPARE(toText(groupsOf(7)), toText(groups));

    const ScriptsDao scripts(database);
    QCOMPARE(toText(resultOf(scripts.scriptById(5).read())),
             toText(std::optional<Script>({5, "Mine", QDateTime::fromSecsSinceEpoch(1700000000)})));
    QVERIFY(!resultOf(scripts.scriptById(6).read()));
  }
};
QTEST_GUILESS_MAIN(ProfilesDaoTest)
#include "profiles_dao_test.moc"

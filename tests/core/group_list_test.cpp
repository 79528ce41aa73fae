#include "group_list.h"

#include <QTest>

#include "records/settings.h"

class GroupListTest : public QObject {
  Q_OBJECT
 private slots:
  void theCoresListBecomesGroups() {
    const auto reply =
        fromJson<CoreProxiesResponse>(parseJson(R"({"all": ["GLOBAL", "Auto", "Tokyo", "Odd", "Gone"], "proxies": {
        "GLOBAL": {"name": "GLOBAL", "type": "Selector", "all": ["Auto", "Tokyo", "Missing"], "now": "Auto", "hidden": true},
        "Auto": {"name": "Auto", "type": "URLTest", "all": ["Tokyo"], "now": "Tokyo", "hidden": false, "testUrl": "u"},
        "Tokyo": {"name": "Tokyo", "type": "Trojan"},
        "Odd": {"name": "Odd", "type": "selector"}}})"));
    const QList<Group> groups = buildProxyGroupsFromCoreReply(reply, {});
    QCOMPARE(groups.size(), 2);
    QCOMPARE(groups[0].all, QList<Proxy>({{"Auto", "URLTest", "Tokyo"}, {"Tokyo", "Trojan", {}}}));
    QCOMPARE(groups[1].type, GroupType::URLTest);

    QCOMPARE(buildProxyGroupsFromCoreReply({.all = {"GLOBAL"}}, {}), QList<Group>());
    Json broken{{"all", {"A"}}, {"proxies", {{"A", {{"type", "Selector"}}}}}};
    QVERIFY_THROWS_EXCEPTION(std::exception, buildProxyGroupsFromCoreReply(fromJson<CoreProxiesResponse>(broken), {}));
  }

  void membersAreSorted_data() {
    QTest::addColumn<int>("type");
    QTest::addColumn<QString>("names");
    QTest::newRow("as the core has them") << int(ProxiesSortType::none) << "d b e c a Inner";
    QTest::newRow("by name") << int(ProxiesSortType::name) << "Inner a b c d e";
    // Measured, then untested, then failed; a group counts as the node that it leads to, by its own address.
    QTest::newRow("by latency") << int(ProxiesSortType::delay) << "Inner a b c d e";
  }
  void membersAreSorted() {
    QFETCH(int, type);
    Group outer{.name = "Outer"};
    for (const char *name : {"d", "b", "e", "c", "a", "Inner"}) outer.all.append({.name = name});
    QList<Group> groups{outer, {.all = {{.name = "e"}}, .testUrl = "inner", .name = "Inner"}};
    sortGroupMembers(groups,
                     {.sortType = ProxiesSortType(type),
                      .delays = {{"url", {{"a", 45}, {"b", 120}, {"c", 300}, {"e", -1}}}, {"inner", {{"e", 7}}}},
                      .selectedMap = {{"Inner", "e"}},
                      .testUrl = "url"});
    QStringList names;
    for (const Proxy &member : groups[0].all) names.append(member.name);
    QTEST(names.join(' '), "names");
  }
};
QTEST_APPLESS_MAIN(GroupListTest)
#include "group_list_test.moc"

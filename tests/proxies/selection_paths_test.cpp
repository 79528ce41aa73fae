#include "selection_paths.h"

#include <QTest>

#include "hong_kong_candidates.h"
#include "selection_handover.h"
#include "shown_groups.h"

// "Oslo" is a node, "(Europe)" a group.
static Group group(GroupType type, const QString &name, const QStringList &members, const QString &now = {}) {
  Group made{.type = type, .now = now, .hidden = false, .name = name};
  for (QString member : members) {
    const bool isGroup = member.startsWith(u'(');
    if (isGroup) member = member.mid(1, member.size() - 2);
    made.all.append({.name = member, .type = isGroup ? "Selector" : "Trojan"});
  }
  return made;
}

static const QList<Group> world{
    group(GroupType::Selector, "GLOBAL", {"(Asia)", "(Europe)", "Tokyo", "Oslo", "Rome"}, "Tokyo"),
    group(GroupType::Selector, "Nodes", {"(Asia)", "(Europe)", "(Fastest)"}, "Asia"),
    group(GroupType::Selector, "Asia", {"Tokyo", "(Nodes)"}, "Tokyo"),
    group(GroupType::Selector, "Europe", {"Oslo", "Rome", "DIRECT"}, "Oslo"),
    group(GroupType::URLTest, "Fastest", {"Tokyo", "Rome"}, "Rome"),
    group(GroupType::LoadBalance, "Spread", {"Tokyo", "Oslo"}),
    group(GroupType::Selector, "Plan", {"剩余流量：5 GB"}),
};

static QString textOf(const std::optional<SelectionInheritance> &inherited) {
  if (!inherited) return "none";
  QStringList steps;
  for (const auto &[group, member] : inherited->selections) steps.append(group + '=' + member);
  return inherited->nodeName + ": " + steps.join(", ");
}

class SelectionPathsTest : public QObject {
  Q_OBJECT
 private slots:
  void theNodeGoesAlong_data() {
    QTest::addColumn<SelectedMap>("chosen");
    QTest::addColumn<QString>("source");
    QTest::addColumn<QString>("target");
    QTest::addColumn<QString>("result");
    const auto row = [](const char *name, SelectedMap chosen, QString source, QString target, QString result) {
      QTest::newRow(name) << chosen << source << target << result;
    };
    row("the node itself", {{"Nodes", "Europe"}}, "Nodes", "GLOBAL", "Oslo: GLOBAL=Oslo");
    row("by the present choice", {{"GLOBAL", "Europe"}}, "Europe", "GLOBAL", "Oslo: GLOBAL=Europe, Europe=Oslo");
    row("sparing other choices", {{"GLOBAL", "Europe"}}, "Rome", "GLOBAL", "Rome: GLOBAL=Rome");
    row("back through groups", {{"GLOBAL", "Oslo"}}, "GLOBAL", "Nodes", "Oslo: Nodes=Europe, Europe=Oslo");
    row("an automatic group", {{"Nodes", "Fastest"}}, "Nodes", "GLOBAL", "Rome: GLOBAL=Rome");
    row("that is chosen already", {{"Nodes", "Fastest"}}, "Rome", "Nodes", "Rome: Nodes=Fastest");
    row("from a rule's node", {}, "Tokyo", "GLOBAL", "Tokyo: GLOBAL=Tokyo");
    row("a choice that is gone", {{"Asia", "Kyoto"}}, "Asia", "GLOBAL", "Tokyo: GLOBAL=Tokyo");
    row("in a circle", {{"Asia", "Nodes"}}, "Nodes", "GLOBAL", "none");
    row("spread traffic", {}, "Spread", "GLOBAL", "none");
    row("no node", {{"Europe", "DIRECT"}}, "Europe", "GLOBAL", "none");
    row("out of reach", {}, "Tokyo", "Europe", "none");
  }
  void theNodeGoesAlong() {
    QFETCH(SelectedMap, chosen);
    QFETCH(QString, source);
    QFETCH(QString, target);
    QTEST(textOf(inheritSelection(world, chosen, source, target)), "result");
    QCOMPARE(textOf(inheritSelection(world + world, chosen, source, target)), "none");
  }

  void aSavedRoutingStillLeadsToANode_data() {
    QTest::addColumn<SavedRouting>("routing");
    QTest::addColumn<bool>("usable");
    const auto row = [](const char *name, Mode mode, QString group, SelectedMap chosen, bool usable) {
      QTest::newRow(name) << SavedRouting{mode, group, chosen} << usable;
    };
    row("direct", Mode::direct, "", {}, true);
    row("nested", Mode::rule, "Nodes", {{"Nodes", "Europe"}, {"Europe", "Rome"}}, true);
    row("automatic", Mode::rule, "Nodes", {{"Nodes", "Fastest"}}, true);
    row("what a group uses by itself", Mode::rule, "Nodes", {{"Nodes", "Europe"}}, true);
    row("a remark", Mode::rule, "Plan", {{"Plan", "剩余流量：5 GB"}}, false);
    row("nothing chosen", Mode::rule, "Nodes", {}, false);
    row("a node that is gone", Mode::rule, "Europe", {{"Europe", "Bern"}}, false);
    row("a built-in target", Mode::rule, "Europe", {{"Europe", "DIRECT"}}, false);
    row("in a circle", Mode::rule, "Nodes", {{"Nodes", "Asia"}, {"Asia", "Nodes"}}, false);
    row("another group starts", Mode::rule, "gone", {{"Nodes", "Asia"}, {"Asia", "Tokyo"}}, true);
    row("global", Mode::global, "", {{"GLOBAL", "Rome"}}, true);
  }
  void aSavedRoutingStillLeadsToANode() {
    QFETCH(SavedRouting, routing);
    QTEST(isSavedRoutingUsable(routing, world, {}), "usable");
  }

  void hongKongNodesInTheirOrder() {
    const QList<Group> groups{group(GroupType::Selector, "Nodes", {"香港 A", "(More)", "香港 B", "香港 C", "Tokyo"}),
                              group(GroupType::Selector, "More", {"香港 B", "香港 D", "(Nodes)", "(Auto)"}),
                              group(GroupType::URLTest, "Auto", {"香港 E"})};
    const auto namesFor = [&](const SelectedMap &chosen) {
      QStringList names;
      for (const auto &candidate : findHongKongCandidates("Nodes", groups, Mode::rule, chosen))
        names.append(candidate.nodeName.last(1));
      return names.join("");
    };
    QCOMPARE(namesFor({{"Nodes", "香港 B"}}), "BCDA");
    QCOMPARE(namesFor({{"Nodes", "More"}, {"More", "香港 D"}}), "DCBA");
    const auto first = findHongKongCandidates("More", groups, Mode::rule, {{"More", "香港 D"}}).first();
    QCOMPARE(first, (HongKongCandidate{"香港 D", "More", {{"More", "香港 D"}}}));
    QVERIFY(findHongKongCandidates("Nodes", groups, Mode::global, {}).isEmpty());
  }

  void pagesShowTheGroupInUse_data() {
    QTest::addColumn<std::optional<QString>>("target");
    QTest::addColumn<QString>("shown");
    const auto row = [](const char *name, std::optional<QString> target, QString shown) {
      QTest::newRow(name) << target << shown;
    };
    row("of the other mode", "Europe", "Europe");
    row("global", "GLOBAL", "GLOBAL");
    row("a node", "Tokyo", "Nodes");
    row("none", {}, "Nodes");
  }
  void pagesShowTheGroupInUse() {
    QFETCH(std::optional<QString>, target);
    const Profile profile{.currentGroupName = "Nodes", .selectedMap = {{"Nodes", "Asia"}}};
    const Profile changed = withInheritedSelections(profile, world, {{"Europe", "Rome"}}, target);
    QTEST(changed.currentGroupName.value(), "shown");
    QCOMPARE(changed.selectedMap, SelectedMap({{"Nodes", "Asia"}, {"Europe", "Rome"}}));
  }

  void blockedAdvertisingIsNoWayToANode() {
    const QList<Group> groups{group(GroupType::Selector, "Ads", {"REJECT", "(Europe)"}, "REJECT"), world[1], world[2],
                              world[3]};
    QCOMPARE(exitWithNode("DIRECT", groups, "Ads", {}), "Nodes");
    QCOMPARE(exitWithNode("DIRECT", groups, "Europe", {}), "Europe");
    QCOMPARE(exitWithNode("Ads", groups, "Europe", {}), "Ads");
  }

  // The usual template sends what fits no rule to a group of groups.
  void pagesShowAGroupWithNodes() {
    QList<Group> listed = world;
    listed.removeIf([](const Group &group) { return group.name == "Asia"; });  // it is hidden
    const auto shown = [&](const QString &current, const SelectedMap &chosen) {
      return pickCurrentGroup(listed, {.currentGroupName = current, .selectedMap = chosen}, world)->name;
    };
    QCOMPARE(shown("Nodes", {}), "Asia");
    QCOMPARE(shown("Nodes", {{"Nodes", "Fastest"}}), "Fastest");
    QCOMPARE(shown("Europe", {}), "Europe");
    QCOMPARE(shown("Plan", {}), "Plan");
    listed = {group(GroupType::Selector, "Ads", {"REJECT", "DIRECT", "(Nodes)"}, "REJECT"), world[3]};
    QCOMPARE(shown({}, {}), "Europe");
  }
};
QTEST_APPLESS_MAIN(SelectionPathsTest)
#include "selection_paths_test.moc"

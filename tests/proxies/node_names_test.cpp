#include <QTest>

#include "group_members.h"
#include "node_regions.h"
#include "node_status.h"

class NodeNamesTest : public QObject {
  Q_OBJECT
 private slots:
  void whatIsANode_data() {
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("type");
    QTest::addColumn<bool>("isNode");
    QTest::newRow("node") << "Hong Kong 01"
                          << "Trojan" << true;
    QTest::newRow("begins like a target") << "Direct-HK"
                                          << "Shadowsocks" << true;
    QTest::newRow("target") << " DIRECT "
                            << "Direct" << false;
    QTest::newRow("target by its type") << "Stop"
                                        << "Reject-Drop" << false;
    QTest::newRow("group by its type") << "Spread"
                                       << "load_balance" << false;
    QTest::newRow("group by its name") << "Nodes"
                                       << "Trojan" << false;
    QTest::newRow("own proxy") << "塔希链式代理 2"
                               << "Socks5" << false;
    QTest::newRow("remaining traffic") << "剩余流量：5 GB"
                                       << "Trojan" << false;
    QTest::newRow("days until the next reset") << "距离下次重置剩余：12 天"
                                               << "Trojan" << false;
    QTest::newRow("website") << "官网: HTTPS://tarsil.test"
                             << "Trojan" << false;
  }
  void whatIsANode() {
    QFETCH(QString, name);
    QFETCH(QString, type);
    QTEST(!selectableGroupMembers({{.name = name, .type = type}}, {{.name = "Nodes"}}).isEmpty(), "isNode");
  }

  void whereANodeStands_data() {
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("flag");
    QTest::newRow("word") << "日本 东京 01"
                          << "🇯🇵";
    QTest::newRow("city") << "伦敦 01"
                          << "🇬🇧";
    QTest::newRow("flag before words") << "🇨🇦 Tokyo relay"
                                       << "🇨🇦";
    QTest::newRow("first in the table") << "美国 香港中转"
                                        << "🇭🇰";
    QTest::newRow("longer word") << "印度尼西亚 01"
                                 << "🇮🇩";
    QTest::newRow("shorter word") << "印度 01"
                                  << "🇮🇳";
    QTest::newRow("one letter is no flag") << "🇨 Mars"
                                           << "🌐";
  }
  void whereANodeStands() {
    QFETCH(QString, name);
    QTEST(nodeFlagText(name), "flag");
  }

  void tagsTellTheRegion() {
    QCOMPARE(regionCodeFromTags({"premium", " hk "}), "HK");
    QCOMPARE(regionCodeFromTags({"premium", "🇯🇵"}), "JP");
    QCOMPARE(regionCodeFromTags({}), "");
    QCOMPARE(distinctCountryCodes({"hk", "HK ", "XX", "jp"}), QSet<QString>({"HK", "JP"}));
  }

  void theOperatorTellsWhetherANodeIsUp_data() {
    QTest::addColumn<QString>("node");
    QTest::addColumn<XboardNodeDisplayStatus>("status");
    QTest::newRow("number") << "Oslo" << XboardNodeDisplayStatus::online;
    QTest::newRow("written otherwise") << "hong kong　01" << XboardNodeDisplayStatus::online;
    QTest::newRow("down") << "Rome" << XboardNodeDisplayStatus::offline;
    QTest::newRow("other word") << "Bern" << XboardNodeDisplayStatus::unknown;
    QTest::newRow("no word") << "Paris" << XboardNodeDisplayStatus::unknown;
    QTest::newRow("two of the name") << "Twin" << XboardNodeDisplayStatus::unknown;
    QTest::newRow("not listed") << "Tokyo" << XboardNodeDisplayStatus::unknown;
    QTest::newRow("nothing but separators") << " - " << XboardNodeDisplayStatus::unknown;
  }
  void theOperatorTellsWhetherANodeIsUp() {
    const auto listed = [](const QString &name, const Json &entry) { return ServerNode{.name = name, .raw = {entry}}; };
    const ServerNodeList list({listed("Oslo", {{"is_online", 1}}), listed("🇭🇰 Hong Kong-01", {{"is_online", " TRUE "}}),
                               listed("Rome", {{"is_online", "0"}}), listed("Bern", {{"is_online", "no"}}),
                               listed("Paris", Json::object()), listed("Twin", {{"is_online", 1}}),
                               listed("Twin", {{"is_online", 1}}), listed("|", {{"is_online", 1}})});
    QFETCH(QString, node);
    QTEST(list.resolveNodeOnlineStatus(node), "status");
  }
};
QTEST_APPLESS_MAIN(NodeNamesTest)
#include "node_names_test.moc"

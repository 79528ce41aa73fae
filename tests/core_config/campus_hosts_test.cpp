#include "campus_hosts.h"

#include <QTest>

#include "records/app_settings.h"

class CampusHostsTest : public QObject {
  Q_OBJECT

  static CampusHosts read(const char *content) {
    return CampusNetworkConfig::fromJson(parseJson(content)).hostsByOperator;
  }

 private slots:
  void readsTablesOfOperators() {
    const CampusHosts hosts = read(R"({"campusHostsByOperator": {
      "unicom": ["1.2.3.4 A.Example", "5.6.7.8\ta.example", "9.9.9.9  b.example"],
      "empty": [], " ": ["1.2.3.4 a.example"],
      "telecom": ["1.2.3.4 a.example:443", "01.2.3.4 a.example", "1.2.3 a.example", "1.2.3.4", "1.2.3.4 a..example",
                  "1.2.3.4 user@a.example", 7, "1.1.1.1 c.example"]}})");
    QCOMPARE(hosts, CampusHosts({{"unicom", {{"a.example", "5.6.7.8"}, {"b.example", "9.9.9.9"}}},
                                 {"telecom", {{"c.example", "1.1.1.1"}}}}));
    QCOMPARE(campusOperatorsWithHosts(hosts), QStringList({"unicom", "telecom"}));
  }

  void dealsTheLinesOfOneListToRoutes() {
    const CampusHosts hosts = read(R"({"campusHosts": ["1.1.1.1 a.example", "2.2.2.2 a.example", "9.9.9.9 b.example",
                                       "3.3.3.3 a.example", "4.4.4.4 a.example"]})");
    QCOMPARE(hosts, CampusHosts({{"telecom", {{"a.example", "1.1.1.1"}, {"b.example", "9.9.9.9"}}},
                                 {"unicom", {{"a.example", "2.2.2.2"}}},
                                 {"mobile", {{"a.example", "3.3.3.3"}}},
                                 {"line_4", {{"a.example", "4.4.4.4"}}}}));
  }

  void tellsNoRoutesFromAFault() {
    for (const char *content : {R"({"campusHostsByOperator": {}})", R"({"campusHosts": []})"})
      QVERIFY(read(content).isEmpty());
    for (const char *content : {"[]", "{}", R"({"campusHostsByOperator": {"x": []}})",
                                R"({"campusHostsByOperator": []})", R"({"campusHosts": {}})"})
      QVERIFY_THROWS_EXCEPTION(FormatError, read(content));
  }

  void newTablesKeepWhatCanBeKept() {
    AppSettingProps settings{.campusNetworkEnabled = true, .campusOperator = "telecom"};
    applyCampusNetworkConfig(settings, {{{"unicom", {{"a.example", "1.2.3.4"}}}}});
    QVERIFY(isCampusNetworkActive(settings));
    QCOMPARE(settings.campusOperator, "unicom");
    applyCampusNetworkConfig(settings, {});
    QVERIFY(!settings.campusNetworkEnabled && settings.campusOperator.isEmpty());
  }
};
QTEST_GUILESS_MAIN(CampusHostsTest)
#include "campus_hosts_test.moc"

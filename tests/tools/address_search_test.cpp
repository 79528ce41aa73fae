/*
 * Checks the search for a fast Cloudflare address without using the network: reading the settings,
 * drawing addresses from ranges, ranking candidates and matching them to targets. The probes come
 * from network(), whose answers follow from the last part of an address, so a ranking can be
 * worked out by hand. A full search takes its configuration from loadOptimizeConfig to optimize,
 * which reports each step through a callback; validateTargets is tried separately on handmade
 * results.
 */
#include <QFloat16>
#include <QTest>

#include "../foundation/result_of.h"
#include "cloudflare_ip_optimizer.h"
#include "edge_probes.h"
#include "waiting.h"

using namespace std::chrono_literals;

// Wraps a ready value in a task. The parameter is taken by value so that the coroutine frame holds
// its own copy and doesn't refer to a temporary of the caller.
template <class T>
static QCoro::Task<T> give(T value) {
  co_return value;
}

class AddressSearchTest : public QObject {
  Q_OBJECT

  using Latency = std::optional<std::chrono::microseconds>;

  // Addresses by the last part of their number: 1.0.0.9 answers after 9 ms, and loads the slower the nearer it is.
  static CloudflareIpOptimizer::Probes network(const Json &settings, const QString &ranges = {}) {
    const auto last = [](const QString &ip) { return ip.section('.', -1).toInt(); };
    return {
        .loadPayload =
            [=] {
              return give(Json{{"cfOptimize", settings}});
            },
        .resolveHost = [] { return give(QStringList{"1.0.0.7"}); },
        .loadRanges = [=] { return give(ranges); },
        .latency = [=](QString ip) { return give(last(ip) > 99 ? Latency() : Latency(last(ip) * 1ms)); },
        .download =
            [=](QString ip, int) {
              // This divides integers, so 8 and 9 both load at 4e6 and only their latency can part
              // them, while 12 reaches 6e6. 13 answers the latency probe but gives no download.
              return give(last(ip) == 13 ? std::nullopt : std::optional(CloudflareDownload{last(ip) / 2 * 1e6, "LAX"}));
            },
        .servesTarget =
            [=](QString ip, CloudflareOptimizeTarget target) {
              return give(target.domain != "none.test" && last(ip) != 9);
            },
        .random = [](quint32) { return 0u; }};
  }

 private slots:
  void theOperatorsSettingsAreReadWithCare_data() {
    QTest::addColumn<QByteArray>("settings");
    QTest::addColumn<CloudflareOptimizeConfig>("read");
    const auto row = [](const char *name, const QByteArray &settings, const CloudflareOptimizeConfig &read) {
      QTest::newRow(name) << settings << read;
    };
    row("none", "null", {});
    row("a text", "\"x\"", {});
    // A number written as text counts too. Values are then brought within limits: 300 falls to
    // 200, 100 rises to 250000 and 0 becomes 1.
    row("numbers", R"({"candidateCount":"300","downloadBytes":100,"topCount":0})",
        {.candidateCount = 200, .downloadBytes = 250000, .topCount = 1});
    // A fraction is cut off, and a boolean is no number, so topCount keeps its default.
    row("half numbers", R"({"candidateCount":12.7,"topCount":true})", {.candidateCount = 12});
    // Domains are trimmed and put in lower case, and the first entry for a domain wins: node.test
    // keeps 443 and its later 8443 is dropped. Port 70000 is lowered to 65535.
    row("targets", R"({"targets":[" Node.Test ",{"domain":"node.test","port":8443},{"domain":"b.test","port":"70000"},
                      "a b.test","x.test:1","nodot","a..b",7]})",
        {.targets = {{"node.test", 443}, {"b.test", 65535}}});
    // Only plain IPv4 with four parts and no leading zeros stays, and a repeated address is kept
    // once.
    row("addresses", R"({"candidateIps":[" 1.2.3.4 ","::1","1.2.3.4",5,"127.1","010.1.1.1"]})",
        {.candidateIps = {"1.2.3.4"}});
  }
  void theOperatorsSettingsAreReadWithCare() {
    QFETCH(QByteArray, settings);
    QTEST(parseOptimizeConfig({{"cfOptimize", parseJson(settings)}}), "read");
  }

  void anAddressIsDrawnFromARange_data() {
    QTest::addColumn<QString>("range");
    QTest::addColumn<bool>("isLast");
    QTest::addColumn<QString>("address");
    QTest::newRow("the first") << "104.16.0.0/13" << false << "104.16.0.1";
    // A /13 spans 524288 addresses. Its first and last are left out, so the highest draw ends in
    // .254 and the lowest in .1.
    QTest::newRow("the last") << "104.16.0.0/13" << true << "104.23.255.254";
    // Leaving out both ends of a /31 would leave nothing, so here the first address itself is
    // drawn.
    QTest::newRow("two") << "1.2.3.4/31" << true << "1.2.3.4";
    for (const char *none : {"1.2.3.0/32", "1.0.0.0/7", "1.2.3.0", "x/13", "1.2.3.0/a"})
      QTest::newRow(none) << none << false << "none";
  }
  void anAddressIsDrawnFromARange() {
    QFETCH(QString, range);
    QFETCH(bool, isLast);
    QTEST(randomAddressInRange(range, [=](quint32 end) { return isLast ? end - 1 : 0; }).value_or("none"), "address");
  }

  void theFastestDownloadWins() {
    const Json settings{{"candidateIps", {"1.0.0.9", "1.0.0.100", "1.0.0.13", "1.0.0.8"}}, {"topCount", 2}};
    const CloudflareIpOptimizer search(network(settings, "1.0.0.12/31\nrubbish\n1.0.0.2/31"));
    const auto config = resultOf(search.loadOptimizeConfig());
    QList<CloudflareOptimizeProgress> progress;
    const auto found = resultOf(search.optimize(config, [&](const auto &step) { progress.append(step); }));
    QStringList ips;
    for (const CloudflareIpResult &result : found) ips.append(result.ip);
    QCOMPARE(ips, QStringList({"1.0.0.12", "1.0.0.8"}));  // as fast as the next one, and nearer
    using enum CloudflareOptimizeStage;
    QCOMPARE(progress.first(), CloudflareOptimizeProgress());
    QVERIFY(progress.contains({7, 7, latency}));
    QVERIFY(progress.contains({6, 6, download}));
    QCOMPARE(progress.last(), (CloudflareOptimizeProgress{2, 2, completed}));
  }

  void eachTargetGetsAnAddressThatServesIt() {
    const CloudflareIpOptimizer search(network({}));
    const CloudflareOptimizeConfig config{.targets = {{"a.test"}, {"b.test"}, {"none.test"}, {"c.test"}}};
    const auto hosts = resultOf(search.validateTargets(config, {{.ip = "1.0.0.8"}, {.ip = "1.0.0.9"}}));
    QCOMPARE(hosts,
             (OrderedMap<QString, QString>{{"a.test", "1.0.0.8"}, {"b.test", "1.0.0.8"}, {"c.test", "1.0.0.8"}}));
  }

  void theAnswerTellsTheDataCentre() {
    // The header's name matches in any case and the code after the dash is put in upper case. A
    // name that merely ends in CF-RAY doesn't count.
    QCOMPARE(parseColo("HTTP/1.1 200 OK\r\nCf-Ray: 8c1f-lax\r\nServer: x"), "LAX");
    QCOMPARE(parseColo("HTTP/1.1 200 OK\r\nX-CF-RAY: 8c1f-LAX"), "--");
  }
};
QTEST_GUILESS_MAIN(AddressSearchTest)
#include "address_search_test.moc"

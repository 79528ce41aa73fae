#include "record.h"

#include <QTest>

enum class Mode { rule, global, direct };

enum class DnsMode { normal, fakeIp, redirHost, hosts };
template <>
inline constexpr std::array storedTexts<DnsMode>{
    EnumText{DnsMode::normal, "normal"}, EnumText{DnsMode::fakeIp, "fake-ip"},
    EnumText{DnsMode::redirHost, "redir-host"}, EnumText{DnsMode::hosts, "hosts"}};

struct Address {
  QString host;
  int port = 80;
  static PlainFields fields();
  bool operator==(const Address &) const = default;
};

struct Sample {
  qint64 id = 0;
  QString password;
  std::optional<QString> note;
  double ratio = 1;
  Mode mode = Mode::rule;
  DnsMode dns = DnsMode::fakeIp;
  QList<Address> addresses;
  OrderedMap<QString, QString> hosts;
  OrderedSet<Mode> modes;
  std::optional<QDateTime> seen;
  std::chrono::microseconds every{0};
  AnyJson extra;
  static PlainFields fields();
  bool operator==(const Sample &) const = default;
};

PlainFields Address::fields() {
  static const auto list = plainFields(Field{"host", &Address::host}.required(), Field{"port", &Address::port});
  return list;
}

PlainFields Sample::fields() {
  static const auto list = plainFields(
      Field{"id", &Sample::id}.required().id(), Field{"password", &Sample::password}.secret(),
      Field{"note", &Sample::note}, Field{"ratio", &Sample::ratio}, Field{"mode", &Sample::mode}.orDefaultIfUnknown(),
      Field{"dns", &Sample::dns}.key("dns-mode"), Field{"addresses", &Sample::addresses},
      Field{"hosts", &Sample::hosts}, Field{"modes", &Sample::modes}, Field{"seen", &Sample::seen},
      Field{"every", &Sample::every}, Field{"extra", &Sample::extra});
  return list;
}

const QByteArray wholeSample =
    R"({"id":9007199254740993,"password":"pa55","note":null,"ratio":2.0,"mode":"global","dns-mode":"redir-host",)"
    R"("addresses":[{"host":"a","port":1}],"hosts":{"z":"1","a":"2"},"modes":["rule","direct"],)"
    R"("seen":"2026-03-05T08:09:10.123","every":1500000,"extra":{"b":[1,null],"a":true}})";

class RecordTest : public QObject {
  Q_OBJECT
 private slots:
  void jsonComesBackAsItWas() { QCOMPARE(dumpJson(fromJson<Sample>(parseJson(wholeSample))), wholeSample); }

  void jsonTakesWhatARecordMayHold() {
    const QString key = "ä";
    const Json json{{key, key},
                    {"bytes", key.toUtf8()},
                    {"dns", DnsMode::fakeIp},
                    {"addresses", QList{Address{"a", 1}}},
                    {"hosts", OrderedMap<QString, Mode>{{"z", Mode::rule}}},
                    {"none", std::optional<int>()}};
    QCOMPARE(dumpJson(json), R"({"ä":"ä","bytes":"ä","dns":"fake-ip","addresses":[{"host":"a","port":1}],)"
                             R"("hosts":{"z":"rule"},"none":null})");
  }

  void textFormHidesSecrets() {
    QCOMPARE(toText(fromJson<Sample>(parseJson(wholeSample))),
             "Sample(id: 9007199254740993, password: ***, note: null, ratio: 2.0, mode: Mode.global, "
             "dns: DnsMode.redirHost, addresses: [Address(host: a, port: 1)], hosts: {z: 1, a: 2}, "
             "modes: {Mode.rule, Mode.direct}, seen: 2026-03-05 08:09:10.123, every: 0:00:01.500000, "
             "extra: {b: [1, null], a: true})");
  }

  void orderOfMapsAndSetsPlaysNoPart() {
    const auto read = [](const char *json) { return fromJson<Sample>(parseJson(json)); };
    const Sample one = read(R"({"id":1,"hosts":{"a":"1","b":"2"},"modes":["rule","direct"],"extra":{"a":1,"b":2}})");
    const Sample same = read(R"({"id":1,"hosts":{"b":"2","a":"1"},"modes":["direct","rule"],"extra":{"b":2,"a":1}})");
    QCOMPARE(one, same);
    QCOMPARE(qHash(one), qHash(same));
    QVERIFY(one != read(R"({"id":1,"hosts":{"b":"1","a":"2"},"modes":["rule","direct"],"extra":{"a":1,"b":2}})"));
  }

  void whatIsMissingKeepsTheDefault() {
    const Sample sample = fromJson<Sample>(parseJson(R"({"id":7.9,"password":null,"mode":"unheard of"})"),
                                           {.password = "kept", .ratio = 3, .mode = Mode::direct});
    QCOMPARE(sample, (Sample{.id = 7, .password = "kept", .ratio = 3, .mode = Mode::direct}));
  }

  void brokenJsonFails_data() {
    QTest::addColumn<QByteArray>("json");
    QTest::addColumn<QString>("place");
    QTest::addColumn<QString>("message");
    QTest::newRow("required") << QByteArray("{}") << "id"
                              << "a number is expected";
    QTest::newRow("truth for a number") << QByteArray(R"({"id":true})") << "id"
                                        << "a number is expected";
    QTest::newRow("too large") << QByteArray(R"({"id":1e300})") << "id"
                               << "a number in range is expected";
    QTest::newRow("nested") << QByteArray(R"({"id":1,"addresses":[{}]})") << "addresses.host"
                            << "a text is expected";
    QTest::newRow("unknown text") << QByteArray(R"({"id":1,"dns-mode":"Normal"})") << "dns-mode"
                                  << "`Normal` is not one of the supported values: normal, fake-ip, redir-host, hosts";
  }
  void brokenJsonFails() {
    QFETCH(QByteArray, json);
    QFETCH(QString, place);
    QFETCH(QString, message);
    try {
      fromJson<Sample>(parseJson(json));
      QFAIL("it was read");
    } catch (const FormatError &error) {
      QCOMPARE(error.place(), place);
      QCOMPARE(QString::fromUtf8(error.what()), message);
    }
  }

  void qmlGetsPlainValues() {
    const QVariantMap map = toQml(fromJson<Sample>(parseJson(wholeSample))).toMap();
    QCOMPARE(map["id"], QVariant("9007199254740993"));
    QCOMPARE(map["mode"], QVariant(int(Mode::global)));
    QVERIFY(map["note"].isNull());
    QCOMPARE(map["addresses"].toList()[0].toMap()["port"], QVariant(1));
  }
};
QTEST_GUILESS_MAIN(RecordTest)
#include "record_test.moc"

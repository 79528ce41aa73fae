#include "core_events.h"
#include "sandbox_core.h"

constexpr char connectionEvent[] = R"({"id":"1","start":"2026-01-02T03:04:05Z","metadata":{"sourcePort":"443"},
  "chains":["Tokyo"],"rule":"MATCH","rulePayload":""})";

constexpr char provider[] = R"({"answers":{"getExternalProvider":
  {"name":"b","type":"Proxy","count":9,"vehicle-type":"HTTP","update-at":"2026-01-02T03:04:05Z"}}})";

class CoreEventsTest : public QObject {
  Q_OBJECT
 private slots:
  void init() {
    m_state = std::make_unique<AppState>();
    m_groups = std::make_unique<CoreGroups>(*m_state, m_core.api);
    m_events = std::make_unique<CoreEvents>(
        *m_state, m_core.api, *m_groups,
        CoreSurroundings{.showToast = [this](const QString &text) { m_toasts.append(text); },
                         .tellUser = [this](const QString &text) { m_toasts.append(text); }});
    m_toasts.clear();
  }

  void whatTheUserLearns_data() {
    QTest::addColumn<QByteArray>("event");
    QTest::addColumn<QStringList>("toasts");
    const auto row = [](const QByteArray &event, const QStringList &toasts) {
      QTest::newRow(event.constData()) << event << toasts;
    };
    row(R"({"type":"geoUpdate","data":{"type":"GeoIP","updating":true}})", {"geoUpdating"});
    row(R"({"type":"geoUpdate","data":{"type":"geo-site","updating":false,"skipped":true}})", {"geoSkipped"});
    row(R"({"type":"geoUpdate","data":{"type":"MMDB","updating":false,"error":""}})", {"geoUpdated"});
    row(R"({"type":"geoUpdate","data":{"type":"asn","updating":false,"error":"no space"}})", {"no space"});
    row(R"({"type":"geoUpdate","data":{"type":"asn.mmdb","updating":true}})", {});
    row(R"({"type":"log","data":{"LogLevel":"error","Payload":"port in use"}})", {"port in use"});
    row(R"({"type":"log","data":{"LogLevel":"warning","Payload":"slow"}})", {});
    row(R"({"type":"log","data":{"LogLevel":"error","Payload":"generate_204: Context canceled"}})", {});
    row(R"({"type":"log","data":{"LogLevel":"trace","Payload":"x"}})", {});
  }
  void whatTheUserLearns() {
    QFETCH(QByteArray, event);
    m_events->take(coreEventFromJson(parseJson(event)));
    QTEST(m_toasts, "toasts");
  }

  void eventsEnterTheState() {
    const Json connection = parseJson(connectionEvent);
    Json broken = connection;
    broken["metadata"]["sourcePort"] = 443;
    m_events->take({CoreEventType::request, connection});
    m_events->take({CoreEventType::request, broken});
    QCOMPARE(m_state->requestsProvider.read().items().size(), 1);

    m_events->take({CoreEventType::log, Json::object()});
    QCOMPARE(m_state->logsProvider.read().items().last().logLevel, LogLevel::info);

    for (const Json &end : {Json{{"value", 35}, {"successful", true}}, Json{{"value", 0}, {"successful", false}},
                            Json{{"value", 0}, {"successful", true}}}) {
      Json result = {{"name", "Tokyo"}, {"url", "u"}};
      result.update(end);
      m_events->take({CoreEventType::delay, result});
      m_latencies.append(m_state->delayDataSourceProvider.read()["u"]["Tokyo"]);
    }
    QCOMPARE(m_latencies, QList({35, -1, -1}));
  }

  void aCrashIsToldOnce() {
    m_events->take({CoreEventType::crash, "core done"});
    QCOMPARE(m_state->coreStatusProvider.read(), CoreStatus::connecting);
    m_state->coreStatusProvider.set(CoreStatus::connected);
    m_events->take({CoreEventType::crash, "core done"});
    m_events->take({CoreEventType::crash, "core done"});
    QCOMPARE(m_state->coreStatusProvider.read(), CoreStatus::disconnected);
    QCOMPARE(m_toasts.size(), 1);
  }

  void aLoadedProviderReplacesItsOldEntry() {
    resultOf(m_core.api.start());
    m_core.switchTo(provider);
    m_state->providersProvider.set({{.name = "a"}, {.name = "b"}});
    m_events->take({CoreEventType::loaded, "b"});
    QTRY_COMPARE(m_state->providersProvider.read().last().count, 9);
    QCOMPARE(m_state->providersProvider.read().size(), 2);
  }

 private:
  SandboxCore m_core;
  std::unique_ptr<AppState> m_state;
  std::unique_ptr<CoreGroups> m_groups;
  std::unique_ptr<CoreEvents> m_events;
  QStringList m_toasts;
  QList<int> m_latencies;
};
QTEST_GUILESS_MAIN(CoreEventsTest)
#include "core_events_test.moc"

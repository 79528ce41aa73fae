#include "requests_page_controller.h"

#include "display_text.h"
#include "traffic_value.h"
#include "typed_text.h"

using namespace std::chrono_literals;

// The host stands out in the address, so it comes by itself.
static QVariantMap describe(const TrackerInfo &connection) {
  const Metadata &metadata = connection.metadata;
  const QString address = connectionAddressText(connection);
  const qsizetype hostBegin = metadata.network.size() + 3;
  const qsizetype hostSize = (metadata.host.isEmpty() ? metadata.destinationIP : metadata.host).size();
  return {{"network", address.left(hostBegin)},
          {"host", address.mid(hostBegin, hostSize)},
          {"rest", address.mid(hostBegin + hostSize)},
          {"summary", connectionSubtitle(connection)},
          {"chains", connection.chains}};
}

static QString inBrackets(const QString &text) { return text.isEmpty() ? QString() : u'(' + text + u')'; }

static QString endpointText(const QString &address, const QString &port) {
  return address.isEmpty() || port.isEmpty() ? address : address + u':' + port;
}

RequestsPageController::RequestsPageController(const Provider<BoundedList<TrackerInfo>> &requests)
    : ListPageController(requests), m_requests(requests), m_rows(&describe) {
  m_ageing.callOnTimeout(this, &RequestsPageController::describeAnew);
  m_ageing.start(20s);
  connect(this, &ListPageController::changed, this, &RequestsPageController::describeAnew);
}

void RequestsPageController::describeAnew() {
  if (shown()) m_rows.describeAnew();
}

void RequestsPageController::search() {
  m_rows.search([query = query(), keywords = keywords()](const TrackerInfo &connection) {
    return matchesSearch(connection, query, keywords);
  });
}

bool matchesSearch(const TrackerInfo &connection, const QString &query, const QStringList &keywords) {
  const Metadata &metadata = connection.metadata;
  const auto isKnown = [&](const QString &keyword) {
    return connection.chains.contains(keyword) || metadata.process == keyword;
  };
  if (!std::all_of(keywords.begin(), keywords.end(), isKnown)) return false;

  const QString wanted = query.trimmed();
  const QString texts[] = {metadata.network, metadata.host, metadata.process, connection.chains.join(QString())};
  return std::any_of(std::begin(texts), std::end(texts),
                     [&](const QString &text) { return isFoundBy(wanted, text); }) ||
         isFoundBy(query, metadata.destinationIP);
}

QVariantList RequestsPageController::detailsOf(int row) const {
  const TrackerInfo &connection = m_rows.at(row);
  const Metadata &metadata = connection.metadata;
  const std::pair<QString, QString> details[] = {
      {qtTrId("creationTime"), connection.start.toLocalTime().toString("yyyy-MM-dd hh:mm:ss")},
      {qtTrId("process"), processLabel(metadata)},
      {qtTrId("networkType"), metadata.network},
      {qtTrId("rule"), connection.rule + inBrackets(connection.rulePayload)},
      {qtTrId("host"), metadata.host},
      {qtTrId("source"), endpointText(metadata.sourceIP, metadata.sourcePort)},
      {qtTrId("destination"), endpointText(metadata.destinationIP, metadata.destinationPort)},
      {qtTrId("upload"), TrafficValue::fromBytes(connection.upload).text()},
      {qtTrId("download"), TrafficValue::fromBytes(connection.download).text()},
      {qtTrId("destinationGeoIP"), metadata.destinationGeoIP.join(u' ')},
      {qtTrId("destinationIPASN"), metadata.destinationIPASN},
      {qtTrId("dnsMode"), metadata.dnsMode ? nameOf(*metadata.dnsMode) : QString()},
      {qtTrId("specialProxy"), metadata.specialProxy},
      {qtTrId("specialRules"), metadata.specialRules},
      {qtTrId("remoteDestination"), metadata.remoteDestination}};
  QVariantList shown;
  for (const auto &[label, value] : details)
    if (!value.isEmpty()) shown.append(QVariantMap{{"label", label}, {"value", value}});
  return shown;
}

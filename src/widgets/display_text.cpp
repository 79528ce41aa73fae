#include "display_text.h"

#include "traffic_value.h"

QString relativeTimeText(const QDateTime &moment, const QDateTime &now) {
  const qint64 minutes = moment.msecsTo(now) / 60'000;
  const qint64 hours = minutes / 60, days = hours / 24;
  if (days > 364) return qtTrId("yearsAgo", int(days / 365));
  if (days > 29) return qtTrId("monthsAgo", int(days / 30));
  if (days > 0) return qtTrId("daysAgo", int(days));
  if (hours > 0) return qtTrId("hoursAgo", int(hours));
  if (minutes > 0) return qtTrId("minutesAgo", int(minutes));
  return qtTrId("justNow");
}

QString shortDateText(const QDate &date) { return date.toString(qtTrId("shortDateFormat")); }
QString shortTimeText(const QDateTime &moment) { return shortDateText(moment.date()) + moment.toString(" HH:mm"); }

QString trafficArrowsText(double up, double down) {
  return TrafficValue::fromBytes(up).text() + " ↑ " + TrafficValue::fromBytes(down).text() + " ↓";
}

QString processLabel(const Metadata &metadata) {
  const QString user = metadata.uid ? QStringLiteral("(%1)").arg(metadata.uid) : QString();
  return (metadata.process + user).trimmed();
}

QString connectionSubtitle(const TrackerInfo &connection, const QDateTime &now) {
  QStringList parts{relativeTimeText(connection.start, now), processLabel(connection.metadata),
                    trafficArrowsText(connection.upload, connection.download)};
  parts.removeAll(QString());
  return parts.join(" · ");
}

QString connectionAddressText(const TrackerInfo &connection) {
  const Metadata &metadata = connection.metadata;
  QStringList hosts{metadata.host, metadata.destinationIP};
  hosts.removeAll(QString());
  return metadata.network + "://" + hosts.join(u'/') + u':' + metadata.destinationPort;
}

#pragma once

#include "records/connections.h"

// Short texts about connections and moments, in the user's language.

// "Just now", "5 minutes ago", …, "2 years ago".
QString relativeTimeText(const QDateTime &moment, const QDateTime &now = QDateTime::currentDateTimeUtc());

// "1/31/2026", "2026/1/31" or "31.01.2026".
QString shortDateText(const QDate &date);
// "1/31/2026 18:05"
QString shortTimeText(const QDateTime &moment);

// "1.5KB ↑ 2MB ↓"
QString trafficArrowsText(double up, double down);

// "curl(501)"; the system's own processes show no user id.
QString processLabel(const Metadata &metadata);

// "5 minutes ago · curl(501) · 1.5KB ↑ 2MB ↓"
QString connectionSubtitle(const TrackerInfo &connection, const QDateTime &now = QDateTime::currentDateTimeUtc());

// "tcp://example.com/93.184.216.34:443"
QString connectionAddressText(const TrackerInfo &connection);

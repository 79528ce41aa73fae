#pragma once

#include <memory>

#include "record.h"
#include "waiting.h"

struct SignedInSession;
class XboardApiClient;

// What the account used on one day over nodes of one rate.
struct TrafficUsageRecord {
  qint64 download = 0;  // bytes
  qint64 upload = 0;
  qint64 recordAt = 0;  // Unix seconds
  double rate = 1;      // how the traffic counts
  static PlainFields fields();
  bool operator==(const TrafficUsageRecord &) const;

  double charged() const { return (double(download) + double(upload)) * rate; }
};

// Newest first. Throws XboardAuthException, or whatever kept the request from being sent.
QCoro::Task<QList<TrafficUsageRecord>> fetchTrafficLog(XboardApiClient &api,
                                                       std::shared_ptr<const SignedInSession> session,
                                                       Wanted stillWanted);

QList<TrafficUsageRecord> parseTrafficLog(const Json &reply);

// "1.5 KB", and from 100 on without decimals: "150 MB".
QString formatByteSize(double bytes);
// The same for what a plan holds, which never goes beyond gigabytes.
QString formatGigabytes(qint64 bytes);

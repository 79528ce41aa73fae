#pragma once

#include "record.h"

// An amount of data as a person reads it: 1536 bytes are "1.5" "KB".
struct TrafficValue {
  QString value;
  QString unit;

  static TrafficValue fromBytes(double bytes);
  QString text() const { return value + unit; }

  static PlainFields fields();
  bool operator==(const TrafficValue &) const;
};

// Without the zeros at the end: 1.50 is "1.5", 2.00 is "2".
QString formatDecimalTrimmed(double number, int decimals = 2);

// How long the connection runs, such as "02:14:36". After 999 hours the text stands still.
QString formatRunningTime(std::optional<qint64> milliseconds);

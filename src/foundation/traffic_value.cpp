#include "traffic_value.h"

TrafficValue TrafficValue::fromBytes(double bytes) {
  static const QStringList units{"B", "KB", "MB", "GB", "TB"};
  int unit = 0;
  for (; bytes >= 1024 && unit < units.size() - 1; ++unit) bytes /= 1024;
  return {formatDecimalTrimmed(bytes, 1), units[unit]};
}

QString formatDecimalTrimmed(double number, int decimals) {
  QString text = QString::number(number, 'f', decimals);
  if (!text.contains(u'.')) return text;
  while (text.endsWith(u'0')) text.chop(1);
  if (text.endsWith(u'.')) text.chop(1);
  return text;
}

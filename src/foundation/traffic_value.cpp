#include "traffic_value.h"

PlainFields TrafficValue::fields() {
  static const auto list = plainFields(Field{"value", &TrafficValue::value}, Field{"unit", &TrafficValue::unit});
  return list;
}

bool TrafficValue::operator==(const TrafficValue &) const = default;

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

QString formatRunningTime(std::optional<qint64> milliseconds) {
  constexpr qint64 longest = 1000 * 3600 - 1;
  const qint64 seconds = std::min(milliseconds.value_or(0) / 1000, longest);
  return QStringLiteral("%1:%2:%3")
      .arg(seconds / 3600, 2, 10, QChar('0'))
      .arg(seconds / 60 % 60, 2, 10, QChar('0'))
      .arg(seconds % 60, 2, 10, QChar('0'));
}

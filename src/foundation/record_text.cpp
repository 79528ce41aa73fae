#include "record.h"

QString numberText(double value) {
  if (qIsNaN(value)) return QStringLiteral("NaN");
  if (qIsInf(value)) return value < 0 ? QStringLiteral("-Infinity") : QStringLiteral("Infinity");
  return QString::fromStdString(Json(value).dump());
}

QString dateTimeText(const QDateTime &time) {
  const QString text = time.toString(QStringLiteral("yyyy-MM-dd HH:mm:ss.zzz"));
  return time.timeSpec() == Qt::UTC ? text + u'Z' : text;
}

QString durationText(std::chrono::microseconds duration) {
  const qint64 total = std::abs(duration.count());
  const auto padded = [](qint64 number, int width) { return QString::number(number).rightJustified(width, u'0'); };
  constexpr qint64 second = 1'000'000;
  return (duration.count() < 0 ? QStringLiteral("-") : QString()) + QString::number(total / (3600 * second)) + u':' +
         padded(total / (60 * second) % 60, 2) + u':' + padded(total / second % 60, 2) + u'.' +
         padded(total % second, 6);
}

QString jsonText(const Json &json) {
  QStringList texts;
  if (json.is_object()) {
    for (const auto &[key, value] : json.items())
      texts.append(QString::fromStdString(key) + QStringLiteral(": ") + jsonText(value));
    return u'{' + texts.join(QStringLiteral(", ")) + u'}';
  }
  if (json.is_array()) {
    for (const Json &element : json) texts.append(jsonText(element));
    return u'[' + texts.join(QStringLiteral(", ")) + u']';
  }
  return json.is_string() ? jsonToText(json) : QString::fromUtf8(dumpJson(json));
}

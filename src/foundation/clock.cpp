#include "clock.h"

#include <QDateTime>

using namespace std::chrono;

QString utcText(system_clock::time_point time) {
  const auto whole = floor<milliseconds>(time.time_since_epoch());
  const auto rest = floor<microseconds>(time.time_since_epoch()) - whole;
  QString text = QDateTime::fromMSecsSinceEpoch(whole.count(), Qt::UTC).toString(Qt::ISODateWithMs);
  if (rest.count() > 0) text.insert(text.size() - 1, QString::number(rest.count()).rightJustified(3, u'0'));
  return text;
}

#include "ip_address.h"

#include <QHostAddress>
#include <QRegularExpression>

std::optional<quint32> ipv4FromText(const QString &text) {
  static const QString part = "(0|[1-9][0-9]{0,2})";
  static const QRegularExpression form(QRegularExpression::anchoredPattern(QStringList(4, part).join("\\.")));
  const auto match = form.match(text);
  if (!match.hasMatch()) return {};
  quint32 number = 0;
  for (int i = 1; i <= 4; ++i) {
    const uint value = match.capturedView(i).toUInt();
    if (value > 255) return {};
    number = number << 8 | value;
  }
  return number;
}

bool isIpv6Address(const QString &text) {
  static const QRegularExpression letters(QRegularExpression::anchoredPattern("[0-9A-Fa-f:.]*:[0-9A-Fa-f:.]*"));
  return letters.match(text).hasMatch() && QHostAddress(text).protocol() == QAbstractSocket::IPv6Protocol;
}

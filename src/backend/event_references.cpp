#include "event_references.h"

#include <chrono>

#include "account_keys.h"
#include "endpoint.h"

QString endpointRef(const QUrl &endpoint) { return shortDigestRef(endpointKey(endpoint)); }

QString shortDigestRef(const QString &text) {
  const QString plain = text.trimmed().toLower();
  return plain.isEmpty() ? QString() : sha256Hex(plain).left(12);
}

QString newAttemptId() {
  static qint64 attempts = 0;
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  const qint64 microseconds = std::chrono::floor<std::chrono::microseconds>(now).count();
  return QString::number(microseconds, 36) + u'_' + QString::number(++attempts);
}

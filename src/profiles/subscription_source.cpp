#include "subscription_source.h"

#include <QRegularExpression>
#include <QUrl>

#include "endpoint.h"

bool isVersion2SourceId(const QString &url) { return url.startsWith("tarsil-v2:", Qt::CaseInsensitive); }

bool isVersion2HttpForm(const QString &url) {
  static const QRegularExpression path("^/morvex/[0-9a-fA-F]{32}\\z");
  const QUrl address(url);
  return isUsableEndpoint(address) && path.match(address.path()).hasMatch();
}

// "upload=1; download=2; total=3; expire=4". A header that came twice is joined by a comma.
SubscriptionInfo readSubscriptionInfo(const QByteArray &userInfoHeader) {
  QHash<QString, qint64> values;
  for (const QString &part : QString::fromUtf8(userInfoHeader).section(',', 0, 0).split(';'))
    if (part.contains('=')) values[part.section('=', 0, 0).trimmed()] = part.section('=', 1, 1).trimmed().toLongLong();
  return {
      .upload = values["upload"], .download = values["download"], .total = values["total"], .expire = values["expire"]};
}

static QString parameterOf(const QString &header, const QString &name) {
  const QRegularExpression pattern(";\\s*" + QRegularExpression::escape(name) +
                                   "\\s*=\\s*(?:\"((?:[^\"\\\\]|\\\\.)*)\"|([^;\"]*))");
  static const QRegularExpression escape("\\\\(.)");
  const QRegularExpressionMatch found = pattern.match(header);
  const QString quoted = found.captured(1);
  return quoted.isEmpty() ? found.captured(2).trimmed() : QString(quoted).replace(escape, "\\1");
}

QString subscriptionFileName(const QByteArray &dispositionHeader) {
  const QString header = QString::fromUtf8(dispositionHeader);
  const QString encoded = parameterOf(header, "filename*").section("''", 1, 1);  // behind the name of the encoding
  return encoded.isEmpty() ? parameterOf(header, "filename") : QUrl::fromPercentEncoding(encoded.toUtf8());
}

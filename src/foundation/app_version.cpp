#include "app_version.h"

#include "json.h"

static QString withoutLetter(const QString &text) {
  const QString version = text.trimmed();
  return version.startsWith('v', Qt::CaseInsensitive) ? version.mid(1) : version;
}

QList<qint64> parseAppVersion(const QString &text) {
  const QString version = withoutLetter(text);
  QList<qint64> parts;
  bool isNumber = false;
  for (const QString &part : version.section('+', 0, 0).section('-', 0, 0).split('.')) {
    parts.append(part.toLongLong(&isNumber));
    if (!isNumber) throw FormatError("Invalid version");
  }
  const qint64 build = version.section('+', 1, 1).section('.', 0, 0).toLongLong(&isNumber);
  if (isNumber) parts.append(build);
  return parts;
}

bool isValidAppVersion(const QString &text) {
  try {
    parseAppVersion(text);
    return true;
  } catch (const FormatError &) {
    return false;
  }
}

int compareAppVersions(const QString &a, const QString &b) {
  const QList<qint64> left = parseAppVersion(a), right = parseAppVersion(b);
  for (qsizetype i = 0; i < std::max(left.size(), right.size()); ++i)
    if (const qint64 more = left.value(i) - right.value(i)) return more < 0 ? -1 : 1;
  return 0;
}

QString shownVersion(const QString &text) { return withoutLetter(text).section('+', 0, 0); }

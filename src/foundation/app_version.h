#pragma once

#include <QList>
#include <QString>

// Versions such as "1.4.0+57", where the build number counts as one more part.

// Throws FormatError.
QList<qint64> parseAppVersion(const QString &text);
bool isValidAppVersion(const QString &text);
// Below 0 if `a` is the older one, 0 if they are the same. Throws FormatError.
int compareAppVersions(const QString &a, const QString &b);

// As a person reads it, without the build number: "1.4.0". Empty if there is none.
QString shownVersion(const QString &text);

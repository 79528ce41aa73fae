#include "typed_text.h"

#include <QStringList>
#include <QUrl>
#include <algorithm>

QString asciiDomain(const QString &domain) {
  QStringList labels = domain.split(u'.');
  for (QString &label : labels) {
    const bool isAscii = std::all_of(label.begin(), label.end(), [](QChar letter) { return letter < u'\x80'; });
    const QByteArray ascii = isAscii ? QByteArray() : QUrl::toAce(label);
    if (!ascii.isEmpty()) label = QString::fromLatin1(ascii);
  }
  return labels.join(u'.');
}

bool isFoundBy(const QString &query, const QString &text) {
  const auto usual = [](const QString &letters) { return letters.normalized(QString::NormalizationForm_KC); };
  return usual(text).contains(usual(query), Qt::CaseInsensitive);
}

QString withoutBlanks(const QString &text) { return text.simplified().remove(u' '); }

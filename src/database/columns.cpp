/*
 * Joins the set parts of a link into its row key: profile 7 and rule 12 without a scene give 7_12.
 */
#include "columns.h"

#include <QUrl>

QString ruleLinkId(const ProfileRuleLink &link) {
  QStringList parts;
  if (link.accountKey) parts.append("account:" + QString::fromLatin1(QUrl::toPercentEncoding(*link.accountKey)));
  if (link.profileId) parts.append(QString::number(*link.profileId));
  parts.append(QString::number(link.ruleId));
  if (link.scene) parts.append(textOf(*link.scene));
  return parts.join('_');
}

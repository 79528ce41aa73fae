#include "login_checks.h"

#include <QRegularExpression>

QString faultOfEmail(const QString &email, const QString &missing) {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^@\\s]+@[^@\\s]+\\.[^@\\s]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  const QString address = email.trimmed();
  if (address.isEmpty()) return missing;
  return form.match(address).hasMatch() ? QString() : "invalidEmail";
}

QString faultOfNewPassword(const QString &password, const QString &missing) {
  if (password.isEmpty()) return missing;
  return password.size() < 8 ? "passwordTooShort" : QString();
}

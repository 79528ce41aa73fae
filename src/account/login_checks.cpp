#include "login_checks.h"

#include <QRegularExpression>

QString faultOfEmail(const QString &email, const QString &missing) {
  // Its end is no comma or full stop that was copied along.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^@\\s]+@[^@\\s]+\\.[^@\\s]*\\w"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  const QString address = email.trimmed();
  if (address.isEmpty()) return missing;
  return form.match(address).hasMatch() ? QString() : "invalidEmail";
}

QString faultOfNewPassword(const QString &password, const QString &missing) {
  if (password.isEmpty()) return missing;
  return password.size() < 8 ? "passwordTooShort" : QString();
}

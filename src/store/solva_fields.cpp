#include "solva_fields.h"

#include <QRegularExpression>

static QRegularExpressionMatch matchWhole(const char *pattern, const QString &text) {
  return QRegularExpression(QRegularExpression::anchoredPattern(pattern)).match(text);
}

// A number's own digits: 1234567.5 has no exponent.
static QString numberText(const Json &value) {
  return value.is_string() ? jsonToText(value) : value.is_number() ? QString::fromStdString(value.dump()) : QString();
}

static qint64 centsIn(const QRegularExpressionMatch &parts) {
  return parts.captured(1).toLongLong() * 100 + parts.captured(2).leftJustified(2, u'0').toInt();
}

void requireSolva(bool holds, const char *message) {
  if (!holds) throw FormatError(message);
}

QString readSolvaText(const Json &object, const char *key, int longest) {
  const Json value = object.value(key, Json());
  if (value.is_null()) return {};
  requireSolva(value.is_string(), "Invalid Solva text");
  const QString text = jsonToText(value);
  requireSolva(text.size() <= longest && !text.contains(QChar(0)), "Invalid Solva text");
  return text;
}

QString readSolvaName(const Json &object, const char *key, int longest) {
  const QString text = readSolvaText(object, key, longest);
  requireSolva(!text.trimmed().isEmpty(), "Invalid Solva text");
  return text;
}

bool readSolvaFlag(const Json &object, const char *key) {
  const Json value = object.value(key, Json(false));
  requireSolva(value.is_boolean() || value.is_null(), "Invalid Solva boolean");
  return value == true;
}

qint64 readSolvaInteger(const Json &value, qint64 highest) {
  const QString text = numberText(value);
  bool isNumber = false;
  const qint64 number = text.toLongLong(&isNumber);
  requireSolva(matchWhole("0|[1-9][0-9]*", text).hasMatch() && isNumber && number <= highest, "Invalid Solva integer");
  return number;
}

qint64 readSolvaCents(const Json &value, qint64 highest) {
  const auto parts = matchWhole("(0|[1-9][0-9]{0,7})(?:\\.([0-9]{1,2}))?", numberText(value));
  requireSolva(parts.hasMatch(), "Invalid Solva amount");
  const qint64 cents = centsIn(parts);
  requireSolva(cents <= highest, "Invalid Solva amount range");
  return cents;
}

QString checkSolvaId(const QString &id) {
  bool isNumber = false;
  id.toLongLong(&isNumber);
  // This one isn't for sale.
  requireSolva(isNumber && id != "360" && matchWhole("[1-9][0-9]{0,18}", id).hasMatch(),
               "Invalid Solva option identity");
  return id;
}

QString trimmedTextOf(const Json &value) {
  if (value.is_null()) return {};
  return (value.is_string() ? jsonToText(value) : QString::fromStdString(value.dump())).trimmed();
}

QString trimmedTextIn(const Json &object, std::initializer_list<const char *> keys) {
  for (const char *key : keys)
    if (const Json value = object.value(key, Json()); !value.is_null()) return trimmedTextOf(value);
  return {};
}

qint64 parseMerchantAmountCents(const Json &value) {
  const auto parts = matchWhole("([0-9]{1,7})(?:\\.([0-9]{1,2}))?", trimmedTextOf(value));
  requireSolva(parts.hasMatch(), "Invalid merchant amount");
  return centsIn(parts);
}

QString normalizeMerchantEmail(const QString &text) {
  // So that a blank of any script is one.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^\\s@]+@[^\\s@]+\\.[^\\s@]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  const QString email = text.trimmed().toLower();
  requireSolva(email.size() <= 254 && form.match(email).hasMatch(), "Invalid merchant email");
  return email;
}

QString readProxyText(const Json &value, int longest, bool mayBeEmpty) {
  requireSolva(value.is_string(), "Invalid proxy string");
  const QString text = jsonToText(value);
  const bool isClean = std::ranges::none_of(text, [](QChar letter) { return letter < u' ' || letter == u'\x7f'; });
  requireSolva(isClean && text.size() <= longest, "Invalid proxy string");
  const QString trimmed = text.trimmed();
  requireSolva(mayBeEmpty || !trimmed.isEmpty(), "Invalid proxy string");
  return trimmed;
}

int readProxyInt(const Json &value, int lowest, int highest) {
  const QString text = value.is_number_float() ? QString() : numberText(value);
  const bool isNumber = std::ranges::all_of(text, [](QChar letter) { return letter >= u'0' && letter <= u'9'; });
  const qint64 number = isNumber && !text.isEmpty() ? text.toLongLong() : -1;
  requireSolva(number >= lowest && number <= highest, "Invalid proxy integer");
  return int(number);
}

qint64 readProxyCents(const Json &value) {
  const auto parts = matchWhole("([0-9]{1,8})(?:\\.([0-9]{1,2}))?", numberText(value));
  requireSolva(parts.hasMatch() && centsIn(parts) > 0, "Invalid proxy amount");
  return centsIn(parts);
}

const Json &readProxyObject(const Json &value) {
  requireSolva(value.is_object(), "Invalid proxy object");
  return value;
}

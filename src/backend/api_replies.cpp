#include "api_replies.h"

#include <QDateTime>
#include <cmath>

#include "failures.h"
#include "rejection.h"

constexpr qint64 largestSeconds = 100'000'000'000;  // what is larger are milliseconds
constexpr qsizetype longestMessage = 1000;

// Whole numbers as they are, others without their fraction.
static std::optional<qint64> wholeNumber(const Json &value) {
  const double number = value.get<double>();
  if (!(std::abs(number) < 9e18)) return {};
  return value.is_number_integer() ? value.get<qint64>() : qint64(number);
}

static std::optional<qint64> readNumber(const QString &text, int base) {
  bool isNumber = false;
  const qint64 number = text.trimmed().toLongLong(&isNumber, base);
  return isNumber ? std::optional(number) : std::nullopt;
}

QCoro::Task<Json> readApiObject(HttpResponse response, QString interfaceName, QString fallbackMessage) {
  Json body;
  bool isJson = true;
  try {
    body = co_await readJsonBody(response);
  } catch (const FormatError &) {
    isJson = false;
  }
  if (!response.isSuccess()) raiseXboardAuthError(body, response.url, fallbackMessage, response.status);
  if (!isJson) throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("接口返回了无法识别的数据"));
  co_return decodeApiJsonObject(body, interfaceName);
}

Json decodeApiJsonObject(const Json &body, const QString &interfaceName) {
  if (body.is_object()) return body;
  throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("%1返回格式不正确").arg(interfaceName));
}

void raiseXboardAuthError(const Json &reply, const QUrl &address, const QString &fallbackMessage, int httpStatus) {
  const QString message = extractApiErrorMessage(reply);
  throw XboardAuthException(
      isRejection(httpStatus) ? XboardAuthFailure::authenticationRejected : XboardAuthFailure::unavailable,
      message.isEmpty() ? fallbackMessage : message, {.httpStatus = httpStatus, .endpoint = address});
}

QString extractApiErrorMessage(const Json &reply) {
  if (!reply.is_object()) return {};
  for (const char *key : {"message", "error"}) {
    const Json value = reply.value(key, Json());
    const QString text = value.is_string() ? jsonToText(value).trimmed() : QString();
    if (!text.isEmpty()) return text.left(longestMessage);
  }
  return {};
}

std::optional<qint64> readJsonIntLenient(const Json &value) {
  if (value.is_number()) return wholeNumber(value);
  if (!value.is_string()) return {};
  const QString text = jsonToText(value).trimmed();
  return readNumber(text, text.contains("0x", Qt::CaseInsensitive) ? 16 : 10);
}

std::optional<qint64> parseLooseIntOrText(const Json &value) {
  if (value.is_number()) return wholeNumber(value);
  return value.is_string() ? readNumber(jsonToText(value), 10) : std::nullopt;
}

QString readLooseText(const Json &value) {
  if (value.is_null()) return {};
  return (value.is_string() ? jsonToText(value) : QString::fromUtf8(dumpJson(value))).trimmed();
}

bool readLooseBool(const Json &value) { return value == true || value == 1 || value == "1"; }

static Json listFromText(const QString &text) {
  try {
    return parseJson(text.toUtf8());
  } catch (const FormatError &) {
    Json parts = Json::array();
    for (const QString &part : text.split(u',')) parts.push_back(part);
    return parts;
  }
}

QStringList parseDistinctStringList(const Json &value) {
  const Json list = value.is_string() ? listFromText(jsonToText(value)) : value;
  QStringList texts;
  for (const Json &item : list.is_array() ? list : Json::array({list})) {
    const QString text = readLooseText(item);
    if (!text.isEmpty() && !texts.contains(text)) texts.append(text);
  }
  return texts;
}

std::optional<qint64> parseEpochSeconds(const Json &value) {
  if (const auto number = readJsonIntLenient(value)) {
    if (*number <= 0) return {};
    return *number <= largestSeconds ? *number : *number / 1000;
  }
  if (!value.is_string()) return {};
  const QDateTime time = QDateTime::fromString(jsonToText(value).trimmed().replace(u' ', u'T'), Qt::ISODateWithMs);
  return time.isValid() ? std::optional(time.toSecsSinceEpoch()) : std::nullopt;
}

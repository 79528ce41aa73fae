#include "json.h"

#include <QHash>

Json parseJson(const QByteArray &text) {
  try {
    return Json::parse(text.begin(), text.end());
  } catch (const Json::exception &error) {
    throw FormatError(QString::fromUtf8(error.what()));
  }
}

QByteArray dumpJson(const Json &json) {
  return QByteArray::fromStdString(json.dump(-1, ' ', false, Json::error_handler_t::replace));
}

Json textToJson(const QString &text) { return text.toStdString(); }

QString jsonToText(const Json &json) {
  if (!json.is_string()) throw FormatError(QStringLiteral("a text is expected"));
  return QString::fromStdString(json.get_ref<const std::string &>());
}

bool sameJson(const Json &a, const Json &b) {
  if (a.is_object() && b.is_object()) {
    if (a.size() != b.size()) return false;
    return std::all_of(a.items().begin(), a.items().end(), [&](const auto &entry) {
      const auto other = b.find(entry.key());
      return other != b.end() && sameJson(entry.value(), *other);
    });
  }
  if (a.is_array() && b.is_array()) return std::equal(a.begin(), a.end(), b.begin(), b.end(), sameJson);
  return a == b;
}

size_t hashJson(const Json &json, size_t seed) {
  if (json.is_object()) {
    size_t sum = seed;
    for (const auto &[key, value] : json.items()) sum += hashJson(value, qHash(QByteArrayView(key), seed));
    return sum;
  }
  if (json.is_array()) {
    for (const Json &element : json) seed = qHashMulti(seed, hashJson(element, seed));
    return seed;
  }
  if (json.is_number()) return qHash(json.get<double>(), seed);
  return qHash(QByteArrayView(json.is_string() ? json.get_ref<const std::string &>() : json.dump()), seed);
}

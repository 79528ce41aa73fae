#include "record.h"

QVariant jsonToQml(const Json &json) {
  switch (json.type()) {
    case Json::value_t::object: {
      QVariantMap map;
      for (const auto &[key, value] : json.items()) map.insert(QString::fromStdString(key), jsonToQml(value));
      return map;
    }
    case Json::value_t::array: {
      QVariantList list;
      for (const Json &element : json) list.append(jsonToQml(element));
      return list;
    }
    case Json::value_t::string:
      return jsonToText(json);
    case Json::value_t::boolean:
      return json.get<bool>();
    case Json::value_t::null:
      return QVariant::fromValue(nullptr);
    default:
      return json.get<double>();
  }
}

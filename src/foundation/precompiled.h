#pragma once

// The headers that nearly every file reads, compiled once.
#include <QCoroTask>
#include <QDateTime>
#include <QHash>
#include <QObject>
#include <QQmlEngine>
#include <QString>
#include <QTimer>
#include <QUrl>
#include <QVariant>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <tuple>

#include "record.h"

// Never called: what nearly every file makes of these templates is made here, once.
inline void instantiate(Json json) {
  json = Json{{"text", "text"}, {"number", 1}, {"isThere", true}};
  json["key"] = json["text"] == "text" || json["number"] == 1 || json == Json(json.dump());
  QList<Json>{json}.append(json);
  QMetaType::fromType<Json>();
}

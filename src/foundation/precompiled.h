#pragma once

// The headers that nearly every file reads, compiled once.
#include <QAbstractListModel>
#include <QCoroTask>
#include <QDateTime>
#include <QDir>
#include <QHash>
#include <QNetworkProxy>
#include <QObject>
#include <QProperty>
#include <QQmlEngine>
#include <QSqlQuery>
#include <QStandardPaths>
#include <QString>
#include <QTimer>
#include <QUrl>
#include <QVariant>
#include <functional>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <tuple>

#include "record.h"
#include "shared_task.h"
#include "worker.h"

// Never called: what nearly every file makes of these templates is made here, once.
inline void instantiate(Json json) {
  json = Json{{"text", "text"}, {"number", 1}, {"isThere", true}};
  json["key"] = json["text"] == "text" || json["number"] == 1 || json == Json(json.dump());
  QList<Json>{json}.append(json);
  QMetaType::fromType<Json>();
  SharedTask<>().run([] { return onWorker([] {}); });
  SharedTask<QVariant>().run([] { return SharedResult<QVariant>().join(); });
  QVariantMap{{"key", 1}}["key"] = QStringList("text");
  std::tuple(std::optional<QString>(), std::optional<int>(), std::optional<qint64>(), std::unique_ptr<QObject>());
}

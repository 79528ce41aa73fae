#pragma once

// The headers that nearly every file reads, compiled once.
#include <QCoroTask>
#include <QDateTime>
#include <QHash>
#include <QObject>
#include <QQmlEngine>
#include <QString>
#include <QVariant>
#include <functional>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <tuple>

#include "record.h"

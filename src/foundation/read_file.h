#pragma once

#include <QByteArray>
#include <QString>
#include <optional>

// All bytes of a file; none if it doesn't exist. Throws std::system_error when it can't be read.
std::optional<QByteArray> readFile(const QString &path);

#pragma once

#include "http_client.h"

// How replies of the account API are read, whatever they are about.

// The reply as an object. Throws XboardAuthException: for a failing status with the server's own message, or else the
// fallback; for a reply that can't be read with the interface's name. Both texts are for the user.
QCoro::Task<Json> readApiObject(HttpResponse response, QString interfaceName, QString fallbackMessage);

Json decodeApiJsonObject(const Json &body, const QString &interfaceName);
[[noreturn]] void raiseXboardAuthError(const Json &reply, const QUrl &address, const QString &fallbackMessage,
                                       int httpStatus);
// What the server says went wrong; empty if it doesn't.
QString extractApiErrorMessage(const Json &reply);

// Numbers come as such, with a fraction or as text. What can't be read gives none.
std::optional<qint64> readJsonIntLenient(const Json &value);  // also hexadecimal
std::optional<qint64> parseLooseIntOrText(const Json &value);

// A text as it is, anything else as it is written; trimmed, and empty for null.
QString readLooseText(const Json &value);
bool readLooseBool(const Json &value);  // true, 1 or "1"

// Texts from a list, from a list as text, or from one text with commas; each once, and none of them blank.
QStringList parseDistinctStringList(const Json &value);

// Unix seconds from seconds, milliseconds or a date.
std::optional<qint64> parseEpochSeconds(const Json &value);

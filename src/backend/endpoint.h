#pragma once

#include <QUrl>
#include <optional>

#include "json.h"

// An endpoint is the http or https address of one of the operator's hosts. A port that its scheme has anyway isn't
// written, so that equal endpoints have equal texts.

bool isUsableEndpoint(const QUrl &address);
std::optional<QUrl> parseEndpointAddress(const QString &text);

// The hosts that a remote configuration lists, in its order. What can't be read is left out.
QList<QUrl> parseHostLists(const Json &payload);

// "https://host:443": what makes two addresses the same endpoint.
QString endpointKey(const QUrl &address);
bool isSameOrigin(const QUrl &a, const QUrl &b);
bool isAmong(const QList<QUrl> &endpoints, const QUrl &address);

// The http and https addresses without user information, each endpoint once.
QList<QUrl> distinctEndpoints(const QList<QUrl> &addresses);

// The same list, with the preferred one first if it is among them.
QList<QUrl> orderWithPreferred(QList<QUrl> endpoints, const std::optional<QUrl> &preferred);

// The address on another host: its path and query stay.
QUrl movedTo(const QUrl &endpoint, QUrl address);

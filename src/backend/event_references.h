#pragma once

#include <QUrl>

// What stands for hosts and requests in events, which never name them.

// The same for all spellings of an endpoint's address; path and query play no part.
QString endpointRef(const QUrl &endpoint);

// Twelve hex digits that stand for a text.
QString shortDigestRef(const QString &text);

// A new one for each request that is sent.
QString newAttemptId();

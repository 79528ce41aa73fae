#pragma once

#include <QNetworkProxy>

struct AppState;

// The way of the program's own requests: through the running core, so that they see the world as the user does. What
// has to work without it goes direct.
QNetworkProxy resolveProxy(const QUrl &url, const AppState &state);

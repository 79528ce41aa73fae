#pragma once

#include "network_diagnostic_runner.h"

// Asks websites through the core's local port, whatever the program's own requests do.

// Whether one of the addresses answers. They are tried in turn.
QCoro::Task<bool> probeInternetThroughProxy(int port, QStringList addresses);

// Never fails: what goes wrong is part of the result.
QCoro::Task<HttpsProbeResult> probeYouTubeHttps(int port, QString address);

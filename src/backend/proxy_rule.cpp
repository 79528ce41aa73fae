#include "proxy_rule.h"

#include <QUrl>

#include "app_log.h"
#include "app_state.h"

QNetworkProxy resolveProxy(const QUrl &url, const AppState &state) {
  // Compared as text, so localhost goes on to the checks below.
  if (url.host() == "127.0.0.1") return QNetworkProxy::NoProxy;
  const bool isStart = state.isStartProvider.read();
  appLog(QStringLiteral("find %1 proxy: %2").arg(url.toString(QUrl::FullyEncoded), isStart ? "true" : "false"));
  if (!isStart || state.suspendProvider.read()) return QNetworkProxy::NoProxy;
  return {QNetworkProxy::HttpProxy, "127.0.0.1", quint16(state.patchClashConfigProvider.read().mixedPort)};
}

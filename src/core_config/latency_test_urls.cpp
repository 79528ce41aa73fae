#include "latency_test_urls.h"

#include <QUrl>

#include "document_parts.h"

static void normalizeUrlIn(Json &map, const QString &fallback) {
  if (const QString url = textIn(map, "url"); !url.isEmpty()) map["url"] = normalizeTestUrl(url, fallback);
}

QString webHost(const QString &address) {
  const QUrl url(address.trimmed());
  const bool isWebAddress = url.isValid() && (url.scheme() == "http" || url.scheme() == "https");
  return isWebAddress ? url.host(QUrl::FullyEncoded) : QString();
}

QString normalizeTestUrl(const QString &url, const QString &fallback) {
  return webHost(url).isEmpty() ? fallback : QUrl(url.trimmed()).toString(QUrl::FullyEncoded);
}

ProxyGroup normalizeProxyGroupUrl(ProxyGroup group, const QString &fallback) {
  if (group.url) group.url = normalizeTestUrl(*group.url, fallback);
  return group;
}

void normalizeHealthCheckUrls(Json &document, const QString &fallback) {
  if (Json *groups = listIn(document, "proxy-groups"))
    for (Json &group : *groups) normalizeUrlIn(group, fallback);
  if (Json *providers = mapIn(document, "proxy-providers"))
    for (Json &provider : *providers)
      if (const auto check = provider.find("health-check"); check != provider.end()) normalizeUrlIn(*check, fallback);
}

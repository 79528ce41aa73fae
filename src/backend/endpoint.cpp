#include "endpoint.h"

#include <algorithm>

static int portOf(const QString &scheme) { return scheme == "https" ? 443 : 80; }

// "hosts" may be texts or objects; of an object the first of these that is there counts.
static QString hostText(const Json &host) {
  if (host.is_string()) return jsonToText(host);
  if (!host.is_object()) return {};
  for (const char *key : {"url", "domain", "endpoint"}) {
    const auto found = host.find(key);
    if (found != host.end() && !found->is_null()) return found->is_string() ? jsonToText(*found) : QString();
  }
  return {};
}

bool isUsableEndpoint(const QUrl &address) {
  return (address.scheme() == "http" || address.scheme() == "https") && !address.host().isEmpty();
}

std::optional<QUrl> parseEndpointAddress(const QString &text) {
  QUrl address(text.trimmed());
  if (!isUsableEndpoint(address)) return {};
  if (address.port() == portOf(address.scheme())) address.setPort(-1);
  return address;
}

QList<QUrl> parseHostLists(const Json &payload) {
  const Json &hosts = payload.is_object() && payload.contains("hosts") ? payload["hosts"] : payload;
  QList<QUrl> endpoints;
  if (!hosts.is_array()) return endpoints;
  for (const Json &host : hosts) {
    const QString text = hostText(host).trimmed();
    if (text.isEmpty()) continue;
    const auto endpoint = parseEndpointAddress(text.contains("://") ? text : "https://" + text);
    if (endpoint && !endpoints.contains(*endpoint)) endpoints.append(*endpoint);
  }
  return endpoints;
}

QString endpointKey(const QUrl &address) {
  return address.scheme() + "://" + address.host() + u':' + QString::number(address.port(portOf(address.scheme())));
}

bool isSameOrigin(const QUrl &a, const QUrl &b) { return endpointKey(a) == endpointKey(b); }

bool isAmong(const QList<QUrl> &endpoints, const QUrl &address) {
  return std::any_of(endpoints.begin(), endpoints.end(),
                     [&](const QUrl &endpoint) { return isSameOrigin(endpoint, address); });
}

QList<QUrl> distinctEndpoints(const QList<QUrl> &addresses) {
  QList<QUrl> endpoints;
  for (const QUrl &address : addresses)
    if (isUsableEndpoint(address) && address.userInfo().isEmpty() && !isAmong(endpoints, address))
      endpoints.append(address);
  return endpoints;
}

QList<QUrl> orderWithPreferred(QList<QUrl> endpoints, const std::optional<QUrl> &preferred) {
  if (!preferred) return endpoints;
  const auto found = std::find_if(endpoints.begin(), endpoints.end(),
                                  [&](const QUrl &endpoint) { return isSameOrigin(endpoint, *preferred); });
  if (found != endpoints.end()) std::rotate(endpoints.begin(), found, found + 1);
  return endpoints;
}

QUrl movedTo(const QUrl &endpoint, QUrl address) {
  address.setScheme(endpoint.scheme());
  address.setUserInfo({});
  address.setHost(endpoint.host());
  address.setPort(endpoint.port());
  return address;
}

#include "endpoint_store.h"

#include "endpoint.h"

static const QString lastSuccessKey = "xboard.last_successful_api_endpoint";
static const QString formerEndpointKey = "xboard.preferred_api_endpoint";

std::optional<QUrl> ApiEndpointStore::readLastSuccessfulEndpoint() const {
  try {
    return parseEndpointAddress(m_preferences.read<QString>(lastSuccessKey).value_or(QString()));
  } catch (const std::exception &) {
    return {};
  }
}

QCoro::Task<> ApiEndpointStore::recordSuccess(QUrl endpoint) {
  const QString origin = endpoint.toString(QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment |
                                           QUrl::RemoveUserInfo | QUrl::FullyEncoded);
  if (readLastSuccessfulEndpoint() == QUrl(origin)) co_return;
  const Json changes{{lastSuccessKey, origin}, {formerEndpointKey, nullptr}};
  co_await outcomeOf(m_preferences.change(changes));
}

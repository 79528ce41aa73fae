#include "managed_profile.h"

#include "account_api.h"
#include "app_log.h"
#include "endpoint.h"
#include "event_references.h"
#include "failures.h"
#include "subscription_source.h"

QString ManagedProfileUrl::read() const { return m_preferences.readOr(key, QString()).trimmed(); }

QCoro::Task<> ManagedProfileUrl::write(QString url, Wanted stillWanted) const {
  throwIfUnwanted(stillWanted);
  const QString former = read();
  co_await m_preferences.write(key, url);
  if (!stillWanted || stillWanted()) co_return;
  co_await m_preferences.pendingWrites();  // a sign-out may just remove it
  if (read() == url) co_await m_preferences.change({{key, former.isEmpty() ? Json() : Json(former)}});
  throw SupersededRequest();
}

std::optional<QUrl> resolveV1SubscriptionUrl(const SignedInSession &session) {
  const std::optional<QUrl> address = session.subscription.subscribeUrl;
  if (session.secure || !address) return {};
  for (const QUrl &url : {*address, session.endpoint})
    if (!isUsableEndpoint(url) || !url.userInfo().isEmpty()) throw FormatError("Invalid V1 subscription endpoint");
  if (address->scheme() == "https" && session.endpoint.scheme() != "https")
    throw FormatError("V1 subscription requires HTTPS");
  return movedTo(session.endpoint, *address);
}

QCoro::Task<QString> beginV1Download(XboardApiClient &api, std::shared_ptr<const SignedInSession> session) {
  SignedInSession present = *session;
  const QList<QUrl> hosts = co_await api.candidatesFor(present.endpoint);
  if (!hosts.isEmpty()) present.endpoint = hosts.first();
  const std::optional<QUrl> address = resolveV1SubscriptionUrl(present);
  if (!address) throw SubscriptionV2Exception("legacy_subscription_unavailable");
  diagEvent("subscription.profile.v1.download.started", {{"endpoint_ref", endpointRef(*address)}});
  co_return address->toString(QUrl::FullyEncoded);
}

bool isAccountProfile(const QString &url, const SignedInSession &session, const QString &managedUrl) {
  const std::optional<QUrl> own = session.subscription.subscribeUrl;
  if (isVersion2SourceId(url) || session.secure || !own) return url == managedUrl;
  const QUrl address(url);
  const bool isSameElsewhere = address.path() == own->path() && address.query() == own->query();
  return isSameElsewhere && (address == *own || url == managedUrl || isSameOrigin(address, session.endpoint));
}

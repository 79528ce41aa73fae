/*
 * Decides what a service's answer says about the node in use. A caller gets the addresses to ask
 * from streamingProbeAddresses and passes each response to classifyStreamingResponse; a request
 * that threw goes to streamingFailureReason instead. They share one constant table keyed by
 * platform and keep no other state.
 */
#include "streaming_rules.h"

#include <QRegularExpression>

#include "failure_as.h"
#include "http_client.h"

namespace {

struct Rules {
  QStringList deeperPages = {};
  QStringList regionPatterns = {};  // %1 is the domain
  QStringList blockedAddresses = {};
};

const Rules &rulesOf(StreamingPlatform platform) {
  static const std::map<StreamingPlatform, Rules> rules{
      {StreamingPlatform::netflix,
       {.deeperPages = {"/title/81215567"}, .regionPatterns = {R"(%1/([a-z]{2})(?:-[a-z]{2})?/)"}}},
      {StreamingPlatform::disneyPlus,
       {.regionPatterns = {R"(%1/(?:[a-z]{2}-)?([a-z]{2})(?:[/#?]|\z))"}, .blockedAddresses = {"/unavailable"}}},
      {StreamingPlatform::youtubePremium,
       {.deeperPages = {"/premium"},
        .regionPatterns = {R"re("countrycode"\s*:\s*"([a-z]{2})")re", R"re("gl"\s*:\s*"([a-z]{2})")re"}}},
      {StreamingPlatform::gemini, {.blockedAddresses = {"/unsupported-country"}}},
      {StreamingPlatform::claude, {.blockedAddresses = {"/app-unavailable-in-region"}}}};
  // A platform without an entry, such as chatGpt, gets these empty rules: one address to ask, no
  // region, and status 451 as the sole sign of a block.
  static const Rules none;
  const auto found = rules.find(platform);
  return found == rules.end() ? none : found->second;
}

// Status 451 is HTTP's "unavailable for legal reasons". Otherwise the place where the redirects
// ended decides, even if that page came with status 200. The comparison is case sensitive and the
// table is in lower case, so the address must be too.
bool isRegionBlocked(const Rules &rules, int status, const QString &address) {
  return status == 451 || std::any_of(rules.blockedAddresses.begin(), rules.blockedAddresses.end(),
                                      [&](const QString &part) { return address.contains(part); });
}

QString extractStreamingRegion(const Rules &rules, const QString &domain, const QString &text) {
  for (QString pattern : rules.regionPatterns) {
    // Escaped, so that a dot in the domain matches just a dot. For disneyPlus, the domain followed
    // by "/en-gb/" skips "en-" and captures "gb", which gives "GB".
    pattern.replace("%1", QRegularExpression::escape(domain));
    if (const auto match = QRegularExpression(pattern).match(text); match.hasMatch())
      return match.captured(1).toUpper();
  }
  return {};
}

}  // namespace

QList<QUrl> streamingProbeAddresses(StreamingPlatform platform, const Deployment::StreamingService &service) {
  // Joined as plain text: the service's address has to come without a slash at its end.
  QList<QUrl> addresses{service.address + '/'};
  for (const QString &page : rulesOf(platform).deeperPages) addresses.append(service.address + page);
  return addresses;
}

StreamingProbeResult classifyStreamingResponse(StreamingPlatform platform, const QString &domain,
                                               const StreamingProbeResponse &response) {
  const Rules &rules = rulesOf(platform);
  const QString address = response.address.toString(QUrl::FullyEncoded).toLower();
  StreamingProbeResult result{
      .platform = platform, .region = extractStreamingRegion(rules, domain, address + '\n' + response.body.toLower())};
  // The status keeps its default, failed, in this branch. It comes first, so 503 at a blocked
  // address is still a service failure. Further down, 200 gives unlocked and 403 gives reachable.
  if (response.status == 0 || response.status >= 500)
    result.reason = response.status ? StreamingUnlockFailureReason::service : StreamingUnlockFailureReason::network;
  else if (isRegionBlocked(rules, response.status, address))
    result.status = StreamingUnlockStatus::restricted;
  else
    result.status = response.status < 400 ? StreamingUnlockStatus::unlocked : StreamingUnlockStatus::reachable;
  return result;
}

StreamingUnlockFailureReason streamingFailureReason(const std::exception_ptr &failure) {
  const auto *known = failureAs<HttpFailure>(failure);
  return known && known->facts.kind == ApiNetworkFailure::timeout ? StreamingUnlockFailureReason::timeout
                                                                  : StreamingUnlockFailureReason::network;
}

#include "subscription_download.h"

#include "api_executor.h"
#include "app_log.h"
#include "failure_type.h"
#include "http_request_service.h"
#include "proxy_groups.h"
#include "request_failure.h"
#include "subscription_source.h"

using namespace std::chrono_literals;

using Send = QCoro::Task<HttpResponse> (HttpRequestService::*)(HttpRequest);

SubscriptionDownloadError::SubscriptionDownloadError(const NetworkFailure &facts)
    : HttpFailure(facts), m_text(qtTrId("networkException").toUtf8()) {}

static QCoro::Task<HttpResponse> download(HttpRequestService &http, Send send, QUrl address, Wanted wanted,
                                          std::chrono::milliseconds limit) {
  const HttpRequest request{
      .url = address, .limits = {.whole = limit}, .followsRedirects = true, .stillWanted = wanted};
  co_return expectSuccess(co_await whileWanted(wanted, (http.*send)(request)));
}

static bool mayWorkOtherwise(const NetworkFailure &failure) {
  if (failure.httpStatus) return *failure.httpStatus >= 500;
  return failure.kind != ApiNetworkFailure::tls && failure.kind != ApiNetworkFailure::cancelled;
}

static QCoro::Task<HttpResponse> downloadEitherWay(HttpRequestService &http, QUrl address, Wanted wanted,
                                                   std::chrono::milliseconds limit) {
  const TimeBudget budget(limit, limit);
  const auto direct =
      co_await outcomeOf(download(http, &HttpRequestService::sendDirect, address, wanted, budget.nextAttempt()));
  const auto failure = networkFailureOf(direct.failure);
  if (!failure || !mayWorkOtherwise(*failure) || budget.remaining() < 1s) co_return direct.get();
  co_return co_await download(http, &HttpRequestService::sendProxied, address, wanted, budget.nextAttempt());
}

QCoro::Task<FetchedSubscription> fetchSubscription(HttpRequestService &http, Profile profile, Wanted stillWanted,
                                                   std::chrono::milliseconds limit) {
  const QUrl address(profile.url);
  const auto answer = co_await outcomeOf(downloadEitherWay(http, address, stillWanted, limit));
  if (networkFailureOf(answer.failure)) {
    const NetworkFailure facts =
        classifyNetworkFailure(answer.failure, {.stage = "subscription_profile", .endpoint = address});
    Json fields{{"error_type", failureType(answer.failure)}};
    fields.update(toLogFields(facts));
    diagEvent("subscription.profile.download.failed", fields);
    throw SubscriptionDownloadError(facts);
  }
  const HttpResponse response = answer.get();
  const QString fileName = subscriptionFileName(response.header("content-disposition"));
  profile.label = firstNonBlankText({profile.label, fileName, QString::number(profile.id)});
  profile.subscriptionInfo = readSubscriptionInfo(response.header("subscription-userinfo"));
  co_return {profile, response.body};
}

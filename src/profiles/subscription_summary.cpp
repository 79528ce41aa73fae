#include "subscription_summary.h"

#include "api_replies.h"
#include "endpoint.h"
#include "failures.h"

static const QString summaryPath = "/api/v1/user/getSubscribe";

static std::optional<QString> optionalNonEmptyText(const Json &value) {
  const QString text = readLooseText(value);
  return text.isEmpty() ? std::nullopt : std::optional(text);
}

static std::optional<AccountPlan> planOf(const Json &plan) {
  if (!plan.is_object()) return {};
  return AccountPlan{.id = readJsonIntLenient(memberOf(plan, "id")),
                     .name = optionalNonEmptyText(memberOf(plan, "name")),
                     .transferEnable = readJsonIntLenient(memberOf(plan, "transfer_enable"))};
}

AccountSubscription parseSubscriptionSummary(const QUrl &endpoint, const Json &response) {
  const auto refuse = [&](const QString &text) {
    throw XboardAuthException(XboardAuthFailure::invalidResponse, text, {.endpoint = endpoint});
  };
  const Json data = memberOf(response, "data");
  if (!data.is_object()) refuse(qtTrId("订阅信息响应缺少 data 字段"));
  const QUrl subscribeUrl(optionalNonEmptyText(memberOf(data, "subscribe_url")).value_or(QString()));
  if (!isUsableEndpoint(subscribeUrl)) refuse(qtTrId("订阅信息响应缺少有效的 subscribe_url"));

  const auto number = [&](const char *key) { return readJsonIntLenient(memberOf(data, key)); };
  const auto text = [&](const char *key) { return optionalNonEmptyText(memberOf(data, key)); };
  return {.endpoint = endpoint,
          .subscribeUrl = subscribeUrl,
          .upload = number("u").value_or(0),
          .download = number("d").value_or(0),
          .transferEnable = number("transfer_enable").value_or(0),
          .planId = number("plan_id"),
          .token = text("token"),
          .email = text("email"),
          .uuid = text("uuid"),
          .expiredAt = parseEpochSeconds(memberOf(data, "expired_at")),
          .deviceLimit = number("device_limit"),
          .speedLimit = number("speed_limit"),
          .nextResetAt = number("next_reset_at"),
          .resetDay = number("reset_day"),
          .plan = planOf(memberOf(data, "plan")),
          .extra = {data}};
}

QCoro::Task<AccountSubscription> SubscriptionSummary::load(std::shared_ptr<const SignedInSession> session,
                                                           Wanted stillWanted, TimeBudget budget, RetryPolicy retry) {
  throwIfUnwanted(stillWanted);
  if (session->secure) {
    const Json data = co_await m_gateway.callFor(session, "get_summary", stillWanted, budget, retry);
    co_return parseSubscriptionSummary(session->endpoint.resolved(QUrl(summaryPath)), {{"data", data}});
  }
  const HttpRequest request = authorizedRequest(*session, summaryPath);
  const HttpResponse answer =
      co_await m_api.send(request, {.retry = retry, .stillWanted = stillWanted, .budget = budget});
  co_return parseSubscriptionSummary(
      answer.url, co_await readApiObject(answer, qtTrId("订阅信息接口"), qtTrId("订阅信息暂时不可用")));
}

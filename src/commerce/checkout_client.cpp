#include "checkout_client.h"

#include <QDateTime>
#include <QLocale>
#include <QUrlQuery>
#include <QUuid>

#include "account_api.h"
#include "failure_as.h"
#include "request_failure.h"

using namespace std::chrono_literals;

namespace {

// Quotes and the state of an order change nothing, so any host may answer.
bool isHostAtFault(int status) { return status == 500 || (status >= 502 && status <= 504); }
bool goesOnAfter(const NetworkFailure &failure) {
  return failure.httpStatus ? isHostAtFault(*failure.httpStatus) : isRetryableAtNextEndpoint(failure);
}
constexpr RetryPolicy checkoutReads{"read_only", 4, &goesOnAfter, true};

HttpRequest checkoutRequest(const SignedInSession &session, const QString &operation) {
  HttpRequest request = authorizedRequest(session, "/api/v1/user/app-checkout/" + operation);
  request.headers.emplaceBack("X-Tarsil-Checkout", "1");
  request.limits.receive = 20s;  // a payment service may need its time
  return request;
}

std::optional<qint64> dateOf(const HttpResponse &response) {
  QDateTime date = QLocale::c().toDateTime(response.header("Date"), "ddd, dd MMM yyyy hh:mm:ss 'GMT'");
  if (!date.isValid()) return {};
  date.setTimeSpec(Qt::UTC);
  return date.toSecsSinceEpoch();
}

AppCheckoutException invalidResponse(bool uncertain) {
  AppCheckoutException failure("INVALID_RESPONSE", "Invalid checkout response");
  failure.uncertain = uncertain;
  return failure;
}

// What a reader makes of an answer. An answer that can't be read may still tell of something that took effect.
template <class Read>
auto readAnswer(bool uncertain, Read read) {
  try {
    return read();
  } catch (const FormatError &) {
    throw invalidResponse(uncertain);
  }
}

void require(bool holds, const char *message) {
  if (!holds) throw FormatError(message);
}

AppCheckoutException refusalOf(const Json &body, const HttpResponse &response) {
  const Json data = memberOf(body, "data");
  const Json inner = memberOf(data, "code");
  const Json code = inner.is_null() ? memberOf(body, "code") : inner;
  const bool isMissing = response.status == 404 || response.status == 405;
  if (isMissing && !code.is_string()) return AppCheckoutException("API_UNAVAILABLE", "App checkout API unavailable");
  if (!body.is_object()) return AppCheckoutException("INVALID_RESPONSE", "Invalid checkout response");

  AppCheckoutException failure(code.is_string() ? jsonToText(code) : "HTTP_ERROR", "Checkout request failed");
  const Json message = memberOf(body, "message");
  if (message.is_string()) failure.serverMessage = jsonToText(message).trimmed();
  const Json quote = memberOf(data, "quote");
  if (response.status == 409 && !quote.is_null()) failure.offer = {readCheckoutQuote(quote), dateOf(response)};
  if (memberOf(data, "trade_no").is_string()) failure.tradeNo = readCheckoutText(data, "trade_no");
  if (memberOf(data, "status").is_number_integer()) failure.orderStatus = readOrderStatus(data);
  return failure;
}

struct Answer {
  Json data;
  std::optional<qint64> madeAt;
};

QCoro::Task<Answer> answerOf(Outcome<HttpResponse> sent, bool uncertain) {
  if (!sent.value) {
    if (failureAs<SupersededRequest>(sent.failure)) throw SupersededRequest();
    AppCheckoutException unreachable("NETWORK_ERROR", "Checkout connection failed");
    unreachable.uncertain = uncertain;
    throw unreachable;
  }
  const HttpResponse &response = *sent.value;
  const auto read = co_await outcomeOf(readJsonBody(response));
  const Json body = read.value ? *read.value : Json();
  if (!response.isSuccess()) {
    auto refusal = readAnswer(uncertain, [&] { return refusalOf(body, response); });
    refusal.httpStatus = response.status;
    refusal.uncertain = uncertain;
    throw refusal;
  }
  const Json data = memberOf(body, "data");
  if (!data.is_object()) throw invalidResponse(uncertain);
  co_return Answer{data, dateOf(response)};
}

QCoro::Task<Answer> ask(XboardApiClient &api, HttpRequest request, Wanted stillWanted = {}) {
  auto sent = co_await outcomeOf(api.send(request, {.retry = checkoutReads, .stillWanted = stillWanted}));
  if (sent.value && isHostAtFault(sent.value->status)) throw AppCheckoutException("NETWORK_ERROR", "Checkout failed");
  co_return co_await answerOf(std::move(sent), false);
}

QCoro::Task<Answer> order(XboardApiClient &api, HttpRequest request) {
  const auto sent = co_await api.sendOnce(request);
  co_return co_await answerOf(sent, sent.mayHaveTakenEffect);
}

CheckoutPayment readPayment(const Json &data, const QString &tradeNo) {
  require(readCheckoutText(data, "trade_no") == tradeNo, "The answer is about a different order");
  return {.orderStatus = readOrderStatus(data),
          .payload = extractPaymentPayload(memberOf(data, "data")),
          .state = readPaymentRequestState(data)};
}

}  // namespace

AppCheckoutException::AppCheckoutException(const QString &code, const QString &message) : Failure(code, message) {}

QCoro::Task<CheckoutOffer> AppCheckoutClient::quote(SignedInSession session, CheckoutChoice choice,
                                                    Wanted stillWanted) {
  const QString coupon = choice.coupon.trimmed();
  const Json wish{{"plan_id", choice.planId},
                  {"period", choice.period},
                  {"coupon_code", coupon.isEmpty() ? Json() : Json(coupon)},
                  {"use_balance", choice.useBalance},
                  {"payment_id", choice.paymentId}};
  const Answer answer = co_await ask(m_api, withJson(checkoutRequest(session, "quote"), wish), stillWanted);
  co_return readAnswer(false, [&] {
    const CheckoutQuote quote = readCheckoutQuote(answer.data);
    const bool hasMethod = quote.amounts.external == 0 || !choice.paymentId ||
                           (quote.paymentMethod && quote.paymentMethod->id == *choice.paymentId);
    require(quote.planId == choice.planId && quote.useBalance == choice.useBalance &&
                normalizeCheckoutPeriod(quote.period) == normalizeCheckoutPeriod(choice.period) &&
                quote.couponCode.value_or(QString()) == coupon && hasMethod,
            "Checkout selection was not preserved");
    return CheckoutOffer{quote, answer.madeAt};
  });
}

QCoro::Task<CheckoutConfirmation> AppCheckoutClient::confirm(SignedInSession session, QString quoteId, QString key) {
  const Json body{{"quote_id", quoteId}, {"idempotency_key", key}};
  const Answer answer = co_await order(m_api, withJson(checkoutRequest(session, "confirm"), body));
  co_return readAnswer(true, [&] {
    const CheckoutQuote quote = readCheckoutQuote(memberOf(answer.data, "quote"));
    require(quote.quoteId == quoteId, "Confirmation returned a different quote");
    const QString tradeNo = readCheckoutText(answer.data, "trade_no");
    return CheckoutConfirmation{tradeNo, readOrderStatus(answer.data), quote};
  });
}

QCoro::Task<CheckoutPayment> AppCheckoutClient::startPayment(SignedInSession session, QString tradeNo, QString key) {
  const Json body{{"trade_no", tradeNo}, {"idempotency_key", key}};
  const Answer answer = co_await order(m_api, withJson(checkoutRequest(session, "payment"), body));
  co_return readAnswer(true, [&] {
    const CheckoutPayment payment = readPayment(answer.data, tradeNo);
    const bool isOpen = checkoutOrderState(payment.orderStatus) != CheckoutOrderState::settled;
    const bool isUncertain = isPaymentStateUncertain(payment.state);
    const Json type = memberOf(answer.data, "type");
    require(type.is_number_integer() || (type.is_null() && isUncertain), "Missing payment type");
    const bool needsNone = type == -1;  // nothing was left to pay
    require(needsNone ? !isOpen : isUncertain || !payment.payload.isEmpty(), "Invalid payment outcome");
    return payment;
  });
}

QCoro::Task<CheckoutPayment> AppCheckoutClient::status(SignedInSession session, QString tradeNo) {
  HttpRequest request = checkoutRequest(session, "status");
  request.url.setQuery({{"trade_no", QString::fromLatin1(QUrl::toPercentEncoding(tradeNo))}});
  const Answer answer = co_await ask(m_api, request);
  co_return readAnswer(false, [&] {
    const Json type = memberOf(answer.data, "type");
    require(type.is_null() || type.is_number_integer(), "Invalid status payment type");
    return readPayment(answer.data, tradeNo);
  });
}

QString AppCheckoutClient::newIdempotencyKey() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }

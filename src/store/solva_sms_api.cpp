#include "solva_sms_api.h"

#include <QRegularExpression>

#include "solva_fields.h"

using namespace std::chrono_literals;
using enum SolvaStoreFailure;

namespace {

HttpHeaders headersOf(const SolvaCustomerSession &session) {
  if (!session.isValid()) throw SolvaStoreException(invalidInput);
  return {{"X-Customer-Token", session.token.toUtf8()}};
}

QString emailIn(const QString &typed) {
  try {
    return normalizeMerchantEmail(typed);
  } catch (const FormatError &) {
    throw SolvaStoreException(invalidInput);
  }
}

template <class Entry>
QList<Entry> readList(const Json &list, Entry (*read)(const Json &json)) {
  requireSolva(list.is_array(), "Invalid list");
  QList<Entry> entries;
  for (const Json &json : list) entries << read(json);
  return entries;
}

qint64 readWholeNumber(const Json &object, const char *key, qint64 lowest, qint64 highest) {
  bool isNumber = false;
  const qint64 number = trimmedTextIn(object, {key}).toLongLong(&isNumber);
  requireSolva(isNumber && number >= lowest && number <= highest, "Invalid number");
  return number;
}

SolvaSmsOrder readOrder(const Json &json) {
  requireSolva(json.is_object(), "Invalid SMS order");
  const SolvaSmsOrder order{.orderNo = trimmedTextIn(json, {"orderNo"}),
                            .productName = trimmedTextIn(json, {"productName"}),
                            .totalCents = readWholeNumber(json, "totalCents", 0, 999'999'999),
                            .paid = json.value("paymentStatus", Json()) == 1,
                            .number = trimmedTextIn(json, {"number"}),
                            .smsCode = trimmedTextIn(json, {"smsCode"}),
                            .refundStatus = trimmedTextIn(json, {"refundStatus"}),
                            .message = trimmedTextIn(json, {"message"}),
                            .canCancel = json.value("canCancel", Json()) == true};
  requireSolva(isSmsOrderNumber(order.orderNo) && order.smsCode.size() <= 32, "Invalid SMS order");
  return order;
}

// Checked by hand, since QUrl takes the code behind "weixin://" for the name of a host.
bool isPaymentLink(const QString &text) {
  static const QRegularExpression form(
      QRegularExpression::anchoredPattern("(?:https://[^/?#\\s]|alipays:|weixin:)\\S+"),
      QRegularExpression::CaseInsensitiveOption);
  return text.size() <= 8192 && form.match(text).hasMatch();
}

SolvaSmsPayment readPayment(const Json &data, const SolvaSmsReceipt &sent) {
  requireSolva(data.is_object(), "Invalid SMS payment");
  SolvaSmsPayment payment{.receipt = sent, .link = trimmedTextIn(data, {"qrcode", "payurl", "urlscheme"})};
  SolvaSmsReceipt &receipt = payment.receipt;
  receipt.orderNo = trimmedTextIn(data, {"payOrder"});
  receipt.cents = parseMerchantAmountCents(data.value("payPrice", Json()));
  receipt.paid = data.value("paid", Json()) == true;
  const bool isSameOrder = sent.orderNo.isEmpty() || sent.orderNo == receipt.orderNo;
  requireSolva(isSmsOrderNumber(receipt.orderNo) && isSameOrder && receipt.cents > 0 &&
                   (receipt.paid || isPaymentLink(payment.link)),
               "Invalid SMS payment");
  if (receipt.paid) payment.link.clear();
  return payment;
}

}  // namespace

SolvaSmsApi::SolvaSmsApi(HttpClient &http, const Deployment::Store &store)
    // A number may need its time, and a purchase without an answer is an uncertain one.
    : m_transport(http, store.api,
                  {.limits = {.connect = 10s, .receive = 25s, .whole = 25s, .body = 4 << 20},
                   .headers = {},
                   .isSuccess = [](const Json &code) { return code == 0; }}),
      m_web(store.web) {}

QCoro::Task<QList<SolvaSmsApplication>> SolvaSmsApi::fetchApplications() {
  const SolvaAnswer answer = co_await m_transport.send("/airOpen/getAllSmsApplication", {});
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] { return readList(data, &readSolvaSmsApplication); });
}

QCoro::Task<QList<SolvaSmsCountryPrice>> SolvaSmsApi::fetchCountryPrices(QString applicationId) {
  if (applicationId.isEmpty()) throw SolvaStoreException(invalidInput);
  const QUrlQuery query{{"applicationId", applicationId}};
  const SolvaAnswer answer = co_await m_transport.send("/airOpen/getAllPriceAndCountryByApplicationId", query);
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] { return readList(data, &readSolvaSmsCountryPrice); });
}

QCoro::Task<SolvaSmsChallenge> SolvaSmsApi::sendCode(QString email) {
  const QString known = emailIn(email);
  const SolvaAnswer answer = co_await m_transport.send("/pay/qd/customer/send-code", {}, Json{{"email", known}});
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] {
    static const QRegularExpression form(QRegularExpression::anchoredPattern("[a-f0-9-]{36}"));
    requireSolva(data.is_object(), "Invalid challenge");
    const QString challenge = readSolvaText(data, "challenge", 36);
    requireSolva(form.match(challenge).hasMatch(), "Invalid challenge");
    return SolvaSmsChallenge{challenge, std::chrono::seconds(readWholeNumber(data, "retryAfter", 1, 3600))};
  });
}

QCoro::Task<SolvaCustomerSession> SolvaSmsApi::verifyCode(QString email, QString challenge, QString code) {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[0-9]{6}"));
  const QString known = emailIn(email);
  if (!form.match(code.trimmed()).hasMatch()) throw SolvaStoreException(invalidInput);
  const Json proof{{"email", known}, {"challenge", challenge}, {"code", code.trimmed()}};
  const SolvaAnswer answer = co_await m_transport.send("/pay/qd/customer/verify", {}, proof);
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] {
    requireSolva(data.is_object() && data.value("email", Json()) == Json(known), "Invalid merchant session");
    const qint64 seconds = readWholeNumber(data, "expiresIn", 1, 7200);
    const SolvaCustomerSession session{.email = known,
                                       .token = readSolvaText(data, "token", 64),
                                       .expiresAt = QDateTime::currentDateTimeUtc().addSecs(seconds)};
    checkSolvaCustomerSession(session);
    return session;
  });
}

QCoro::Task<> SolvaSmsApi::logOut(SolvaCustomerSession session) {
  const SolvaAnswer answer = co_await m_transport.send("/pay/qd/customer/logout", {}, Json(), headersOf(session));
  answer.expectData();
}

QCoro::Task<SolvaSmsPayment> SolvaSmsApi::createOrder(SolvaSmsReceipt receipt, SolvaCustomerSession session) {
  if (receipt.email != session.email || !receipt.isRecoverable()) throw SolvaStoreException(invalidInput);
  Json wish{{"payEmail", receipt.email},
            {"payUrl", m_web},
            {"payAmount", 1},
            {"applicationId", receipt.applicationId},
            {"countryId", receipt.countryId},
            {"payRemark", receipt.remark},
            {"payType", receipt.method},
            {"clientRequestId", receipt.requestId}};
  if (!receipt.orderNo.isEmpty()) wish["previousOrder"] = receipt.orderNo;
  // Nothing is taken from what the customer has in the store's wallet.
  const HttpHeaders headers = headersOf(session) << std::pair<QByteArray, QByteArray>("X-Use-Wallet", "false");
  const SolvaAnswer answer = co_await m_transport.send("/pay/qd/createSmsOrderPay", {}, wish, headers);
  const Json data = answer.expectData();
  try {
    co_return readPayment(data, receipt);
  } catch (const FormatError &) {
    SolvaStoreException failure(invalidResponse);
    if (data.is_object()) failure.data["payOrder"] = data.value("payOrder", Json());
    throw failure;
  }
}

QCoro::Task<SolvaSmsOrderState> SolvaSmsApi::queryOrderState(QString orderNo) {
  if (!isSmsOrderNumber(orderNo)) throw SolvaStoreException(invalidInput);
  const SolvaAnswer answer = co_await m_transport.send("/airOpen/checkOrderState", {{"orderNo", orderNo}});
  const Json data = answer.expectData();
  if (!data.is_object()) throw SolvaStoreException(invalidResponse);
  const Json state = data.value("orderState", Json());
  co_return state == 1 ? SolvaSmsOrderState::paid : state == -1 ? SolvaSmsOrderState::closed : SolvaSmsOrderState::open;
}

QCoro::Task<SolvaSmsOrderPage> SolvaSmsApi::fetchCustomerOrders(SolvaCustomerSession session, int page) {
  const QUrlQuery query{{"page", QString::number(page)}, {"limit", QString::number(solvaSmsOrdersOnPage)}};
  const SolvaAnswer answer = co_await m_transport.send("/pay/qd/customer/sms/orders", query, {}, headersOf(session));
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] {
    requireSolva(data.is_object(), "Invalid SMS orders");
    constexpr qint64 most = std::numeric_limits<qint64>::max();
    return SolvaSmsOrderPage{readList(data.value("list", Json()), &readOrder), readWholeNumber(data, "total", 0, most)};
  });
}

QCoro::Task<SolvaSmsOrder> SolvaSmsApi::syncOrder(SolvaCustomerSession session, QString orderNo) {
  return askOrder("/pay/qd/customer/sms/sync", session, orderNo);
}
QCoro::Task<SolvaSmsOrder> SolvaSmsApi::cancelOrder(SolvaCustomerSession session, QString orderNo) {
  return askOrder("/pay/qd/customer/sms/cancel", session, orderNo);
}

QCoro::Task<SolvaSmsOrder> SolvaSmsApi::askOrder(QString path, SolvaCustomerSession session, QString orderNo) {
  if (!isSmsOrderNumber(orderNo)) throw SolvaStoreException(invalidInput);
  const SolvaAnswer answer = co_await m_transport.send(path, {}, Json{{"orderNo", orderNo}}, headersOf(session));
  const Json data = answer.expectData();
  co_return readSolvaAnswer([&] {
    const SolvaSmsOrder order = readOrder(data);
    requireSolva(order.orderNo == orderNo, "Invalid SMS order");
    return order;
  });
}

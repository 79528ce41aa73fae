#include "payment_methods.h"

#include <QCoreApplication>

#include "api_replies.h"
#include "failures.h"
#include "plan.h"

QString paymentMethodFeeLabel(const XboardPaymentMethod &method) {
  QStringList parts;
  if (method.handlingFeePercent > 0) parts << QString::number(method.handlingFeePercent, 'f', 2) + '%';
  if (method.handlingFeeFixed > 0) parts << formatYuan(method.handlingFeeFixed);
  return parts.isEmpty() ? qtTrId("noHandlingFee")
                         : qtTrId("labelledValue").arg(qtTrId("handlingFee"), parts.join(" + "));
}

QString paymentMethodIcon(const XboardPaymentMethod &method) {
  static const QList<std::pair<QStringList, QString>> kinds{{{"alipay", "支付宝"}, "account_balance_wallet"},
                                                            {{"wechat", "微信"}, "chat_bubble"},
                                                            {{"usdt", "crypto", "coin"}, "currency_bitcoin"},
                                                            {{"stripe", "card", "信用卡"}, "credit_card"}};
  const QString text = (method.name + ' ' + method.payment).toLower();
  for (const auto &[words, icon] : kinds)
    if (std::ranges::any_of(words, [&](const QString &word) { return text.contains(word); })) return icon;
  return "payments";
}

static double readPercent(const Json &value) {
  return value.is_number() ? value.get<double>() : readLooseText(value).toDouble();
}

QList<XboardPaymentMethod> parsePaymentMethods(const Json &reply) {
  const Json data = reply.value("data", Json());
  if (!data.is_array())
    throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("支付方式接口响应缺少 data 数组"));
  QList<XboardPaymentMethod> methods;
  for (const Json &entry : data) {
    if (!entry.is_object()) continue;
    const auto member = [&](const char *key) { return entry.value(key, Json()); };
    const auto id = readJsonIntLenient(member("id"));
    const QString name = readLooseText(member("name"));
    if (!id || name.isEmpty()) continue;
    methods << XboardPaymentMethod{.id = *id,
                                   .name = name,
                                   .payment = readLooseText(member("payment")),
                                   .handlingFeeFixed = readJsonIntLenient(member("handling_fee_fixed")).value_or(0),
                                   .handlingFeePercent = readPercent(member("handling_fee_percent"))};
  }
  return methods;
}

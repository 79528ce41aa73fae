#include "solva_order.h"

#include <QRegularExpression>
#include <QUrl>

PlainFields SolvaPaymentInfo::fields() {
  using Payment = SolvaPaymentInfo;
  static const auto list = plainFields(
      Field{"orderNo", &Payment::orderNo}.required(), Field{"amountText", &Payment::amountText},
      Field{"currency", &Payment::currency}, Field{"qrPayload", &Payment::qrPayload}.secret(),
      Field{"paid", &Payment::paid}, Field{"closed", &Payment::closed}, Field{"needsReview", &Payment::needsReview},
      Field{"deliveryState", &Payment::deliveryState}, Field{"message", &Payment::message}.secret());
  return list;
}
bool SolvaPaymentInfo::operator==(const SolvaPaymentInfo &) const = default;

PlainFields SolvaOrderStatus::fields() {
  using Status = SolvaOrderStatus;
  static const auto list =
      plainFields(Field{"orderNo", &Status::orderNo}.required(), Field{"paid", &Status::paid},
                  Field{"closed", &Status::closed}, Field{"delivered", &Status::delivered},
                  Field{"manualDelivery", &Status::manualDelivery}, Field{"needsReview", &Status::needsReview},
                  Field{"deliveryState", &Status::deliveryState}, Field{"message", &Status::message}.secret());
  return list;
}
bool SolvaOrderStatus::operator==(const SolvaOrderStatus &) const = default;

// Checked by hand, since QUrl takes the code behind "weixin://" for the name of a host.
QString checkSolvaPaymentLink(const QString &text, const char *schemes) {
  const QRegularExpression form(
      QRegularExpression::anchoredPattern(QString("(?:%1):(?!//[^/?#]*@)(?:/{0,2}[^/].*)").arg(schemes)));
  const bool isClean = std::ranges::none_of(text, [](QChar letter) { return letter < u' '; });
  const QUrl url(text);
  const bool isWeb = url.scheme() == "https" && url.isValid() && !url.host().isEmpty() && url.userInfo().isEmpty() &&
                     url.port(443) == 443;
  requireSolva(isClean && text == text.trimmed() && text.size() <= 8192 && (isWeb || form.match(text).hasMatch()),
               "Invalid Solva payment URI");
  return text;
}

void checkSolvaOrderNumber(const QString &given, const QString &expected) {
  requireSolva(given == expected, "Unexpected Solva order identity");
}

void checkSolvaPayment(const SolvaPaymentInfo &payment, const QString &orderNumber) {
  checkSolvaOrderNumber(payment.orderNo, orderNumber);
  requireSolva(payment.currency == "CNY", "Unsupported Solva currency");
  if (!payment.amountText.isEmpty()) readSolvaCents(payment.amountText, highestSolvaTotal);
  requireSolva(!payment.paid || !payment.closed, "Conflicting stored Solva payment");
}

void checkSolvaStatus(const SolvaOrderStatus &status, const QString &orderNumber) {
  checkSolvaOrderNumber(status.orderNo, orderNumber);
  requireSolva(!(status.paid && status.closed) && (status.paid || !status.delivered),
               "Conflicting stored Solva status");
}

QVariantMap describeSolvaState(SolvaOrderState state, const QString &text) {
  const auto look = [&](const char *icon, const char *tone) {
    return QVariantMap{{"text", text}, {"icon", icon}, {"tone", tone}};
  };
  switch (state) {
    case SolvaOrderState::unpaid:
      return look("schedule", "waiting");
    case SolvaOrderState::uncertain:
      return look("help_outline", "waiting");
    case SolvaOrderState::underReview:
      return look("manage_search", "information");
    case SolvaOrderState::paid:
      return look("schedule", "information");
    case SolvaOrderState::fulfilled:
      return look("check_circle", "good");
    case SolvaOrderState::closed:
      return look("cancel", "onSurfaceVariant");
  }
  return {};
}

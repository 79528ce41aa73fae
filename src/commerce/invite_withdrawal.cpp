#include "invite_withdrawal.h"

#include <QRegularExpression>
#include <cmath>

#include "api_replies.h"
#include "plan.h"
#include "preferences.h"
#include "typed_text.h"

static QString messageOf(const WithdrawalRequest &request) {
  const QStringList lines{qtTrId("withdrawalMethod") + ": " + request.method,
                          qtTrId("withdrawalAmount") + ": " + formatSum(request.cents) + " CNY",
                          qtTrId("withdrawalAccount") + ": " + request.account};
  return lines.join('\n');
}

UnansweredNote CommissionWithdrawal::noteOf(const QString &account) {
  const QString place = "tarsil_withdrawal_pending_v1_" + account;
  return {.read = [=, this] { return m_preferences.readOr<std::optional<UnansweredText>>(place, {}); },
          .write =
              [=, this](const std::optional<UnansweredText> &text) {
                return text ? m_preferences.write(place, *text) : m_preferences.remove(place);
              }};
}

QCoro::Task<bool> CommissionWithdrawal::hasArrived(InviteRequests::Session session, QString account) {
  return m_tickets.hasArrived(session, noteOf(account));
}

QCoro::Task<> CommissionWithdrawal::createWithdrawalTicket(InviteRequests::Session session, QString account,
                                                           WithdrawalRequest request) {
  const NewTicket ticket{.subject = qtTrId("withdrawalRequestTitle"), .level = 2, .message = messageOf(request)};
  return m_tickets.createTicket(session, ticket, noteOf(account));
}

std::optional<qint64> parseWithdrawalAmount(const QString &text) {
  static const QRegularExpression thousands("^[1-9]\\d{0,2}(,\\d{3})+(\\.\\d*)?$");
  QString number = withoutBlanks(text);  // "1 000,50", as Russians write it
  if (thousands.match(number).hasMatch()) number.remove(',');
  bool isNumber = false;
  const double amount = number.replace(',', '.').toDouble(&isNumber);
  const double cents = std::round(amount * 100);
  if (!isNumber || !(cents >= 1)) return {};
  return cents < 9e15 ? qint64(cents) : std::numeric_limits<qint64>::max();
}

QString withdrawalAmountError(const QString &text, qint64 available) {
  const auto cents = parseWithdrawalAmount(text);
  if (!cents) return qtTrId("withdrawalAmountInvalid");
  return *cents > available ? qtTrId("withdrawalAmountExceeds") : QString();
}

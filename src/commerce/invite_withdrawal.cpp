#include "invite_withdrawal.h"

#include <cmath>

#include "api_replies.h"
#include "preferences.h"

namespace {

// By the tickets that were open before it, one can tell whether a request arrived.
QString placeOf(const QString &account) { return "tarsil_withdrawal_pending_v1_" + account; }

QString messageOf(const WithdrawalRequest &request) {
  const QStringList lines{qtTrId("withdrawalMethod") + ": " + request.method,
                          qtTrId("withdrawalAmount") + ": " + formatCommission(request.cents) + " CNY",
                          qtTrId("withdrawalAccount") + ": " + request.account};
  return lines.join('\n');
}

bool isThere(const QHash<qint64, QString> &tickets, const Json &pending) {
  const auto former = fromJson<QList<qint64>>(pending["tickets"]);
  const QString subject = jsonToText(pending["subject"]);
  return std::any_of(tickets.keyValueBegin(), tickets.keyValueEnd(),
                     [&](const auto &ticket) { return !former.contains(ticket.first) && ticket.second == subject; });
}

}  // namespace

QCoro::Task<QHash<qint64, QString>> CommissionWithdrawal::openTickets(InviteRequests::Session session) {
  QHash<qint64, QString> tickets;
  // Nothing says that new ones come first.
  for (int page = 1;; ++page) {
    const QString path = QStringLiteral("/api/v1/user/ticket-sync/fetch?status=0&page=%1&limit=30").arg(page);
    const HttpResponse answer = co_await m_api.send(authorizedRequest(*session, path), {.retry = readOnly});
    const Json reply = co_await readApiObject(answer, qtTrId("创建工单接口"), qtTrId("提现工单提交失败"));
    const Json data = reply.value("data", Json::object());
    const Json items = data.is_object() ? data.value("items", Json()) : Json();
    if (!items.is_array()) throw FormatError("the list of tickets can't be read");
    const qsizetype former = tickets.size();
    for (const Json &ticket : items)
      if (const auto id = readJsonIntLenient(ticket.value("id", Json())))
        tickets.insert(*id, readLooseText(ticket.value("subject", Json())));
    if (!readLooseBool(data.value("has_more", Json())) || tickets.size() == former) co_return tickets;
  }
}

QCoro::Task<bool> CommissionWithdrawal::hasArrived(InviteRequests::Session session, QString account) {
  const QString pending = m_preferences.readOr<QString>(placeOf(account), {});
  if (pending.isEmpty()) co_return false;
  const bool isFound = isThere(co_await openTickets(session), parseJson(pending.toUtf8()));
  co_await m_preferences.remove(placeOf(account));
  co_return isFound;
}

QCoro::Task<> CommissionWithdrawal::createWithdrawalTicket(InviteRequests::Session session, QString account,
                                                           WithdrawalRequest request) {
  const QString subject = qtTrId("withdrawalRequestTitle");
  const Json pending{{"tickets", (co_await openTickets(session)).keys()}, {"subject", subject}};
  co_await m_preferences.write(placeOf(account), QString::fromUtf8(dumpJson(pending)));
  const auto ticket = withForm(authorizedRequest(*session, "/api/v1/user/ticket/save"),
                               {{"subject", subject}, {"level", "2"}, {"message", messageOf(request)}});
  const auto sent = co_await m_api.sendOnce(ticket);
  const bool isAnswered = sent.value && sent.value->isSuccess();
  if (!isAnswered && sent.mayHaveTakenEffect) {
    if (co_await hasArrived(session, account)) co_return;
  } else {
    co_await m_preferences.remove(placeOf(account));
  }
  co_await readApiObject(sent.get(), qtTrId("创建工单接口"), qtTrId("提现工单提交失败"));
}

std::optional<qint64> parseWithdrawalAmount(const QString &text) {
  bool isNumber = false;
  const double amount = text.trimmed().replace(',', '.').toDouble(&isNumber);
  const double cents = std::round(amount * 100);
  if (!isNumber || !(cents >= 1)) return {};
  return cents < 9e15 ? qint64(cents) : std::numeric_limits<qint64>::max();
}

QString withdrawalAmountError(const QString &text, qint64 available) {
  const auto cents = parseWithdrawalAmount(text);
  if (!cents) return qtTrId("withdrawalAmountInvalid");
  return *cents > available ? qtTrId("withdrawalAmountExceeds") : QString();
}

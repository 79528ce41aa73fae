#include "invite_records.h"

#include <QLocale>
#include <QRegularExpression>

#include "api_replies.h"
#include "failures.h"

namespace {

[[noreturn]] void failRead(const QString &message) {
  throw XboardAuthException(XboardAuthFailure::invalidResponse, message);
}

qint64 numberOf(const Json &value) { return readJsonIntLenient(value).value_or(0); }

}  // namespace

PlainFields InviteCode::fields() {
  static const auto list = plainFields(Field{"code", &InviteCode::code}, Field{"createdAt", &InviteCode::createdAt});
  return list;
}
bool InviteCode::operator==(const InviteCode &) const = default;

PlainFields InviteSummary::fields() {
  static const auto list =
      plainFields(Field{"codes", &InviteSummary::codes}, Field{"registeredUsers", &InviteSummary::registeredUsers},
                  Field{"totalCommission", &InviteSummary::totalCommission},
                  Field{"pendingCommission", &InviteSummary::pendingCommission},
                  Field{"commissionRate", &InviteSummary::commissionRate},
                  Field{"availableCommission", &InviteSummary::availableCommission});
  return list;
}
bool InviteSummary::operator==(const InviteSummary &) const = default;

PlainFields CommissionRecord::fields() {
  static const auto list =
      plainFields(Field{"amount", &CommissionRecord::amount}, Field{"createdAt", &CommissionRecord::createdAt});
  return list;
}
bool CommissionRecord::operator==(const CommissionRecord &) const = default;

InviteSummary parseInviteSummary(const Json &reply) {
  const Json data = memberOf(reply, "data");
  if (!data.is_object()) failRead(qtTrId("邀请统计接口响应缺少 data 字段"));
  const Json codes = memberOf(data, "codes");
  const Json figures = memberOf(data, "stat");
  if (!codes.is_array() || !figures.is_array() || figures.size() < 5) failRead(qtTrId("邀请统计接口返回的数据不完整"));

  InviteSummary summary{.registeredUsers = numberOf(figures[0]),
                        .totalCommission = numberOf(figures[1]),
                        .pendingCommission = numberOf(figures[2]),
                        .commissionRate = numberOf(figures[3]),
                        .availableCommission = numberOf(figures[4])};
  for (const Json &entry : codes) {
    const QString code = readLooseText(memberOf(entry, "code"));
    const auto createdAt = readJsonIntLenient(memberOf(entry, "created_at"));
    if (!code.isEmpty() && createdAt) summary.codes.append({code, *createdAt});
  }
  return summary;
}

QList<CommissionRecord> parseCommissionRecords(const Json &reply) {
  const Json data = memberOf(reply, "data");
  if (!data.is_array()) failRead(qtTrId("佣金明细接口响应缺少 data 数组"));
  QList<CommissionRecord> records;
  for (const Json &entry : data)
    records.append({numberOf(memberOf(entry, "get_amount")), numberOf(memberOf(entry, "created_at"))});
  return records;
}

QCoro::Task<InviteSummary> InviteRequests::fetchInviteSummary(Session session, Wanted stillWanted) {
  const HttpResponse answer = co_await m_api.send(authorizedRequest(*session, "/api/v1/user/invite/fetch"),
                                                  {.retry = readOnly, .stillWanted = stillWanted});
  co_return parseInviteSummary(co_await readApiObject(answer, qtTrId("邀请统计接口"), qtTrId("邀请统计暂时不可用")));
}

QCoro::Task<QList<CommissionRecord>> InviteRequests::fetchCommissionRecords(Session session, Wanted stillWanted) {
  const HttpRequest request = authorizedRequest(*session, "/api/v1/user/invite/details?current=1&page_size=50");
  const HttpResponse answer = co_await m_api.send(request, {.retry = readOnly, .stillWanted = stillWanted});
  co_return parseCommissionRecords(
      co_await readApiObject(answer, qtTrId("佣金明细接口"), qtTrId("佣金明细暂时不可用")));
}

QCoro::Task<XboardApiClient::Sent> InviteRequests::sendOnce(HttpRequest request, QString interfaceName,
                                                            QString fallback) {
  XboardApiClient::Sent sent = co_await m_api.sendOnce(request);
  if (sent.value) sent.failure = (co_await outcomeOf(readApiObject(*sent.value, interfaceName, fallback))).failure;
  co_return sent;
}

QCoro::Task<XboardApiClient::Sent> InviteRequests::generateInviteCode(Session session) {
  HttpRequest request = authorizedRequest(*session, "/api/v1/user/invite/save");
  request.body = QByteArray();  // a GET without one may be sent again, and would make two codes
  return sendOnce(request, qtTrId("生成邀请码接口"), qtTrId("邀请码生成失败"));
}

QCoro::Task<XboardApiClient::Sent> InviteRequests::transferCommission(Session session, qint64 cents) {
  const auto request =
      withForm(authorizedRequest(*session, "/api/v1/user/transfer"), {{"transfer_amount", QString::number(cents)}});
  return sendOnce(request, qtTrId("佣金划转接口"), qtTrId("佣金划转失败"));
}

QString buildInviteLink(const Json &remoteConfig, const QString &code) {
  static const QRegularExpression blank("\\s");
  const Json configured = memberOf(remoteConfig, "InviteLink");
  if (!configured.is_string()) throw FormatError("Invite link is not configured");
  const QString link = jsonToText(configured).trimmed();
  const QUrl address(link, QUrl::StrictMode);
  const bool isUsable = address.isValid() && (address.scheme() == "https" || address.scheme() == "http") &&
                        !address.host().isEmpty() && !link.contains(blank);
  if (!isUsable) throw FormatError("Invalid invite link");
  if (code.trimmed().isEmpty()) throw FormatError("Invite code is empty");
  return link + QString::fromLatin1(QUrl::toPercentEncoding(code.trimmed())).replace("%20", "+");
}

QString formatCommission(qint64 cents) { return QLocale(qtTrId("languageTag")).toString(double(cents) / 100, 'f', 2); }

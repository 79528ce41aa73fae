#include "site_message.h"

#include <QTextBoundaryFinder>
#include <cmath>

#include "account_api.h"
#include "api_replies.h"

constexpr int mostMessages = 10;
// More than anybody reads; it would only hold the window up.
constexpr qsizetype longestText = 20'000;

PlainFields SiteMessage::fields() {
  static const auto list = plainFields(
      Field{"id", &SiteMessage::id}, Field{"marqueeText", &SiteMessage::marqueeText}.key("marquee_text"),
      Field{"title", &SiteMessage::title}, Field{"detailText", &SiteMessage::detailText}.key("detail_text"),
      Field{"actionUrl", &SiteMessage::actionUrl}.key("action_url"), Field{"priority", &SiteMessage::priority},
      Field{"publishedAt", &SiteMessage::publishedAt}.key("published_at"),
      Field{"expiresAt", &SiteMessage::expiresAt}.key("expires_at"));
  return list;
}

bool SiteMessage::operator==(const SiteMessage &) const = default;

static Json firstPresent(const Json &object, std::initializer_list<const char *> keys) {
  for (const char *key : keys)
    if (const Json value = object.value(key, Json()); !value.is_null()) return Json(value);
  return {};
}

static std::optional<SiteMessage> readSiteMessage(const Json &entry) {
  if (!entry.is_object()) return {};
  const auto text = [&](const std::initializer_list<const char *> &keys) {
    return readLooseText(firstPresent(entry, keys)).left(longestText);
  };
  const auto number = [&](const char *key) { return parseLooseIntOrText(entry.value(key, Json())); };
  const auto id = parseLooseIntOrText(firstPresent(entry, {"id", "message_id"}));
  const QString marquee = text({"marquee_text"}), detail = text({"detail_text", "content", "message", "detail"});
  if (!id || marquee.isEmpty()) return {};
  return SiteMessage{.id = *id,
                     .marqueeText = marquee,
                     .title = text({"title"}),
                     .detailText = detail.isEmpty() ? marquee : detail,
                     .actionUrl = text({"action_url"}),
                     .priority = number("priority").value_or(0),
                     .publishedAt = number("published_at"),
                     .expiresAt = number("expires_at")};
}

QList<SiteMessage> readSiteMessages(const Json &list) {
  QList<SiteMessage> messages;
  if (!list.is_array()) return messages;
  for (const Json &entry : list) {
    const auto message = readSiteMessage(entry);
    const auto isSame = [&](const SiteMessage &other) { return other.id == message->id; };
    if (message && std::ranges::none_of(messages, isSame)) messages << *message;
    if (messages.size() == mostMessages) break;
  }
  return messages;
}

QList<SiteMessage> parseUnreadSiteMessages(const Json &reply) {
  if (reply.is_object() && parseLooseIntOrText(reply.value("status", Json())) != 1)
    throw SiteMessageException("Unread site-message request was rejected");
  Json list = reply;
  if (reply.is_object()) {
    list = Json(reply.value("data", Json()));
    if (list.is_object()) list = firstPresent(Json(list), {"list", "items", "messages", "data"});
    if (!list.is_array()) list = firstPresent(reply, {"list", "items", "messages"});
  }
  if (!list.is_array()) throw SiteMessageException("Invalid unread site-message response");
  return readSiteMessages(list);
}

// Unlike the rest of the account API it takes the token in the body.
static HttpRequest requestTo(const char *path, const SignedInSession &session, Json body) {
  body["token"] = session.token;
  return withJson({.url = session.endpoint.resolved(QUrl(path)), .headers = {{"Accept", "application/json"}}}, body);
}

QCoro::Task<QList<SiteMessage>> fetchUnreadSiteMessages(XboardApiClient &api, SessionPointer session,
                                                        Wanted stillWanted) {
  const HttpRequest request = requestTo("/api/v1/app/site-message/unread", *session, {{"limit", mostMessages}});
  const HttpResponse answer = co_await api.send(request, {.retry = readOnly, .stillWanted = stillWanted});
  co_return parseUnreadSiteMessages(co_await readJsonBody(expectSuccess(answer)));
}

QCoro::Task<> markSiteMessageRead(XboardApiClient &api, SessionPointer session, qint64 id) {
  const HttpRequest request = requestTo("/api/v1/app/site-message/read", *session, {{"message_id", id}});
  const HttpResponse answer = expectSuccess(co_await api.send(request));
  const Json reply = co_await readJsonBody(answer);
  if (!reply.is_object() || parseLooseIntOrText(reply.value("status", Json())) != 1 ||
      reply.value("data", Json()) != true)
    throw SiteMessageException("Read site-message request failed (" + std::to_string(answer.status) + ")");
}

std::chrono::milliseconds marqueeTime(const QString &text) {
  QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
  int count = 0;
  while (letters.toNextBoundary() >= 0) ++count;
  return std::chrono::milliseconds(std::lround(1000 * std::clamp(count / 7., 7., 16.)));
}

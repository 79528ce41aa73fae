#include "server_node_source.h"

#include "api_replies.h"
#include "failures.h"
#include "rejection.h"

static const QString nodesPath = "/api/v1/user/server/fetch";

static double rateOf(const Json &value) {
  bool isNumber = false;
  const double rate = readLooseText(value).toDouble(&isNumber);
  return isNumber ? rate : 1;
}

static std::optional<ServerNode> readServerNode(const Json &entry) {
  const QString name = readLooseText(memberOf(entry, "name"));
  if (name.isEmpty()) return {};
  const Json tags = memberOf(entry, "tags");
  return ServerNode{.id = parseLooseIntOrText(memberOf(entry, "id")),
                    .name = name,
                    .type = readLooseText(memberOf(entry, "type")),
                    .rate = rateOf(memberOf(entry, "rate")),
                    .tags = parseDistinctStringList(tags.is_null() ? memberOf(entry, "tag") : tags),
                    .online = readLooseBool(memberOf(entry, "is_online")),
                    .raw = {entry}};
}

QList<ServerNode> parseServerNodeList(const QUrl &endpoint, const Json &reply, bool strict) {
  const auto refuse = [&](const QString &text) {
    throw XboardAuthException(XboardAuthFailure::invalidResponse, text, {.endpoint = endpoint});
  };
  const Json entries = memberOf(reply, "data");
  if (!entries.is_array()) refuse(qtTrId("节点接口响应缺少 data 数组"));
  QList<ServerNode> nodes;
  for (const Json &entry : entries)
    if (const auto node = readServerNode(entry))
      nodes.append(*node);
    else if (strict)
      refuse(qtTrId("节点接口响应包含无效节点"));
  return nodes;
}

QCoro::Task<QList<ServerNode>> ServerNodeSource::fetchServerNodes(std::shared_ptr<const SignedInSession> session,
                                                                  Wanted stillWanted) {
  throwIfUnwanted(stillWanted);
  if (session->secure) {
    const Json reply = co_await m_gateway.callFor(session, "get_nodes", stillWanted);
    co_return parseServerNodeList(session->endpoint, {{"data", memberOf(reply, "nodes")}}, true);
  }
  const HttpResponse answer =
      co_await m_api.send(authorizedRequest(*session, nodesPath), {.retry = readOnly, .stillWanted = stillWanted});
  const QString failure =
      isRejection(answer.status) ? qtTrId("登录状态已失效，请重新登录") : qtTrId("节点接口暂时不可用");
  co_return parseServerNodeList(answer.url, co_await readApiObject(answer, qtTrId("节点接口"), failure));
}

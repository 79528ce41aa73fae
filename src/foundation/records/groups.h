#pragma once

#include "profiles.h"

// A member of a group as the core reports it: a node, a built-in target or another group.
struct Proxy {
  QString name;
  QString type;                // the core's word
  std::optional<QString> now;  // the current member, if it is a group
  static constexpr auto fields = std::tuple{Field{"name", &Proxy::name}.required(),
                                            Field{"type", &Proxy::type}.required(), Field{"now", &Proxy::now}};
  bool operator==(const Proxy &) const = default;
};

// A proxy group as the core reports it.
struct Group {
  GroupType type = GroupType::Selector;
  QList<Proxy> all;
  std::optional<QString> now;
  std::optional<bool> hidden;
  std::optional<QString> testUrl;
  QString icon;
  QString name;
  static constexpr auto fields =
      std::tuple{Field{"type", &Group::type}.required(), Field{"all", &Group::all},         Field{"now", &Group::now},
                 Field{"hidden", &Group::hidden},        Field{"testUrl", &Group::testUrl}, Field{"icon", &Group::icon},
                 Field{"name", &Group::name}.required()};
  bool operator==(const Group &) const = default;
};

// The node that a group leads to in the end.
struct SelectedProxyState {
  QString proxyName;
  bool group = false;              // whether there is one: false for an empty name and for groups that lead in a circle
  std::optional<QString> testUrl;  // of the last group on the way
  static constexpr auto fields =
      std::tuple{Field{"proxyName", &SelectedProxyState::proxyName}, Field{"group", &SelectedProxyState::group},
                 Field{"testUrl", &SelectedProxyState::testUrl}};
  bool operator==(const SelectedProxyState &) const = default;
};

// The core's whole list: its own entry for each name, and the names in its order.
struct CoreProxiesResponse {
  OrderedMap<QString, AnyJson> proxies;
  QStringList all;
  static constexpr auto fields = std::tuple{Field{"proxies", &CoreProxiesResponse::proxies}.required(),
                                            Field{"all", &CoreProxiesResponse::all}.required()};
  bool operator==(const CoreProxiesResponse &) const = default;
};

// One latency test.
struct Delay {
  QString name;
  QString url;
  std::optional<int> value;  // milliseconds
  std::optional<bool> successful;
  static constexpr auto fields =
      std::tuple{Field{"name", &Delay::name}.required(), Field{"url", &Delay::url}.required(),
                 Field{"value", &Delay::value}, Field{"successful", &Delay::successful}};
  bool operator==(const Delay &) const = default;
};

// A source of nodes or rules that the core loads itself.
struct ExternalProvider {
  QString name;
  QString type;
  std::optional<QString> path;
  int count = 0;
  std::optional<SubscriptionInfo> subscriptionInfo;
  QString vehicleType;
  QDateTime updateAt;
  static constexpr auto fields =
      std::tuple{Field{"name", &ExternalProvider::name}.required(),
                 Field{"type", &ExternalProvider::type}.required(),
                 Field{"path", &ExternalProvider::path},
                 Field{"count", &ExternalProvider::count}.required(),
                 Field{"subscriptionInfo", &ExternalProvider::subscriptionInfo}.key("subscription-info"),
                 Field{"vehicleType", &ExternalProvider::vehicleType}.key("vehicle-type").required(),
                 Field{"updateAt", &ExternalProvider::updateAt}.key("update-at").required()};
  bool operator==(const ExternalProvider &) const = default;
};

// Arguments of the core's calls that tell which member each group uses.
struct CoreSelectionParams {
  OrderedMap<QString, QString> selectedMap;
  QString testUrl;
  static constexpr auto fields = std::tuple{Field{"selectedMap", &CoreSelectionParams::selectedMap}.key("selected-map"),
                                            Field{"testUrl", &CoreSelectionParams::testUrl}.key("test-url")};
  bool operator==(const CoreSelectionParams &) const = default;
};

struct ProxyChangeRequest {
  QString groupName;
  QString proxyName;
  static constexpr auto fields = std::tuple{Field{"groupName", &ProxyChangeRequest::groupName}.key("group-name"),
                                            Field{"proxyName", &ProxyChangeRequest::proxyName}.key("proxy-name")};
  bool operator==(const ProxyChangeRequest &) const = default;
};

extern template PlainFields fieldsOf<Proxy>();
extern template PlainFields fieldsOf<Group>();
extern template PlainFields fieldsOf<SelectedProxyState>();
extern template PlainFields fieldsOf<CoreProxiesResponse>();
extern template PlainFields fieldsOf<Delay>();
extern template PlainFields fieldsOf<ExternalProvider>();
extern template PlainFields fieldsOf<CoreSelectionParams>();
extern template PlainFields fieldsOf<ProxyChangeRequest>();

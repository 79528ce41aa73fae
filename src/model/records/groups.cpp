#include "groups.h"

PlainFields Proxy::fields() {
  static const auto list = plainFields(Field{"name", &Proxy::name}.required(), Field{"type", &Proxy::type}.required(),
                                       Field{"now", &Proxy::now});
  return list;
}

PlainFields Group::fields() {
  static const auto list =
      plainFields(Field{"type", &Group::type}.required(), Field{"all", &Group::all}, Field{"now", &Group::now},
                  Field{"hidden", &Group::hidden}, Field{"testUrl", &Group::testUrl}, Field{"icon", &Group::icon},
                  Field{"name", &Group::name}.required());
  return list;
}

PlainFields SelectedProxyState::fields() {
  static const auto list =
      plainFields(Field{"proxyName", &SelectedProxyState::proxyName}, Field{"group", &SelectedProxyState::group},
                  Field{"testUrl", &SelectedProxyState::testUrl});
  return list;
}

PlainFields CoreProxiesResponse::fields() {
  static const auto list = plainFields(Field{"proxies", &CoreProxiesResponse::proxies}.required(),
                                       Field{"all", &CoreProxiesResponse::all}.required());
  return list;
}

PlainFields Delay::fields() {
  static const auto list = plainFields(Field{"name", &Delay::name}.required(), Field{"url", &Delay::url}.required(),
                                       Field{"value", &Delay::value}, Field{"successful", &Delay::successful});
  return list;
}

PlainFields ExternalProvider::fields() {
  static const auto list =
      plainFields(Field{"name", &ExternalProvider::name}.required(), Field{"type", &ExternalProvider::type}.required(),
                  Field{"path", &ExternalProvider::path}, Field{"count", &ExternalProvider::count}.required(),
                  Field{"subscriptionInfo", &ExternalProvider::subscriptionInfo}.key("subscription-info"),
                  Field{"vehicleType", &ExternalProvider::vehicleType}.key("vehicle-type").required(),
                  Field{"updateAt", &ExternalProvider::updateAt}.key("update-at").required());
  return list;
}

PlainFields CoreSelectionParams::fields() {
  static const auto list = plainFields(Field{"selectedMap", &CoreSelectionParams::selectedMap}.key("selected-map"),
                                       Field{"testUrl", &CoreSelectionParams::testUrl}.key("test-url"));
  return list;
}

PlainFields ProxyChangeRequest::fields() {
  static const auto list = plainFields(Field{"groupName", &ProxyChangeRequest::groupName}.key("group-name"),
                                       Field{"proxyName", &ProxyChangeRequest::proxyName}.key("proxy-name"));
  return list;
}

bool Proxy::operator==(const Proxy &) const = default;
bool Group::operator==(const Group &) const = default;
bool SelectedProxyState::operator==(const SelectedProxyState &) const = default;
bool CoreProxiesResponse::operator==(const CoreProxiesResponse &) const = default;
bool Delay::operator==(const Delay &) const = default;
bool ExternalProvider::operator==(const ExternalProvider &) const = default;
bool CoreSelectionParams::operator==(const CoreSelectionParams &) const = default;
bool ProxyChangeRequest::operator==(const ProxyChangeRequest &) const = default;

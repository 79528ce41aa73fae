#include "network_settings.h"

PlainFields NetworkProps::fields() {
  static const auto list = plainFields(
      Field{"systemProxy", &NetworkProps::systemProxy}, Field{"bypassDomain", &NetworkProps::bypassDomain},
      Field{"bypassDomainRouting", &NetworkProps::bypassDomainRouting},
      Field{"bypassDomainDns", &NetworkProps::bypassDomainDns}, Field{"routeMode", &NetworkProps::routeMode},
      Field{"autoSetSystemDns", &NetworkProps::autoSetSystemDns},
      Field{"appendSystemDns", &NetworkProps::appendSystemDns});
  return list;
}

PlainFields AccessControlProps::fields() {
  static const auto list = plainFields(
      Field{"enable", &AccessControlProps::enable}, Field{"mode", &AccessControlProps::mode},
      Field{"acceptList", &AccessControlProps::acceptList}, Field{"rejectList", &AccessControlProps::rejectList},
      Field{"sort", &AccessControlProps::sort}, Field{"isFilterSystemApp", &AccessControlProps::isFilterSystemApp},
      Field{"isFilterNonInternetApp", &AccessControlProps::isFilterNonInternetApp},
      Field{"isFilterNonLaunchableApp", &AccessControlProps::isFilterNonLaunchableApp});
  return list;
}

PlainFields VpnProps::fields() {
  static const auto list = plainFields(Field{"enable", &VpnProps::enable}, Field{"systemProxy", &VpnProps::systemProxy},
                                       Field{"ipv6", &VpnProps::ipv6}, Field{"allowBypass", &VpnProps::allowBypass},
                                       Field{"dnsHijacking", &VpnProps::dnsHijacking},
                                       Field{"accessControlProps", &VpnProps::accessControlProps});
  return list;
}

bool NetworkProps::operator==(const NetworkProps &) const = default;
bool AccessControlProps::operator==(const AccessControlProps &) const = default;
bool VpnProps::operator==(const VpnProps &) const = default;

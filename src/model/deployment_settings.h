#pragma once

#include "record.h"

// What a fresh configuration begins with.
struct DeploymentSettings {
  QString defaultTestUrl;
  QStringList formerTestUrls;  // a stored test address that equals one of them becomes the default
  QStringList bypassDomains;
  QString davPasswordMask;  // 32 hex digits
  QStringList plainDns;
  QStringList dnsOverHttps;
  QStringList dnsOverTls;
  OrderedMap<QString, QString> nameserverPolicy;
  QStringList fallbackDomains;
  QStringList fakeIpFilter;
  QString geoData;  // the files' names are put behind it
  static constexpr auto fields = std::tuple{Field{"defaultTestUrl", &DeploymentSettings::defaultTestUrl}.required(),
                                            Field{"formerTestUrls", &DeploymentSettings::formerTestUrls}.required(),
                                            Field{"bypassDomains", &DeploymentSettings::bypassDomains}.required(),
                                            Field{"davPasswordMask", &DeploymentSettings::davPasswordMask}.required(),
                                            Field{"plainDns", &DeploymentSettings::plainDns}.required(),
                                            Field{"dnsOverHttps", &DeploymentSettings::dnsOverHttps}.required(),
                                            Field{"dnsOverTls", &DeploymentSettings::dnsOverTls}.required(),
                                            Field{"nameserverPolicy", &DeploymentSettings::nameserverPolicy}.required(),
                                            Field{"fallbackDomains", &DeploymentSettings::fallbackDomains}.required(),
                                            Field{"fakeIpFilter", &DeploymentSettings::fakeIpFilter}.required(),
                                            Field{"geoData", &DeploymentSettings::geoData}.required()};
  bool operator==(const DeploymentSettings &) const = default;
};

#include "deployment_settings.h"

PlainFields DeploymentSettings::fields() {
  static const auto list = plainFields(Field{"defaultTestUrl", &DeploymentSettings::defaultTestUrl}.required(),
                                       Field{"formerTestUrls", &DeploymentSettings::formerTestUrls}.required(),
                                       Field{"bypassDomains", &DeploymentSettings::bypassDomains}.required(),
                                       Field{"davPasswordMask", &DeploymentSettings::davPasswordMask}.required(),
                                       Field{"plainDns", &DeploymentSettings::plainDns}.required(),
                                       Field{"dnsOverHttps", &DeploymentSettings::dnsOverHttps}.required(),
                                       Field{"dnsOverTls", &DeploymentSettings::dnsOverTls}.required(),
                                       Field{"nameserverPolicy", &DeploymentSettings::nameserverPolicy}.required(),
                                       Field{"fallbackDomains", &DeploymentSettings::fallbackDomains}.required(),
                                       Field{"fakeIpFilter", &DeploymentSettings::fakeIpFilter}.required(),
                                       Field{"geoData", &DeploymentSettings::geoData}.required());
  return list;
}

#include "settings_defaults.h"

QStringList localBypassDomains() {
  QStringList domains{"<local>", "localhost",   "*.localhost", "*.local", "*.localdomain",
                      "*.lan",   "*.home.arpa", "127.*",       "10.*",    "169.254.*"};
  for (int part = 16; part <= 31; ++part) domains.append(QStringLiteral("172.%1.*").arg(part));
  domains << "192.168.*"
          << "::1";
  return domains;
}

static Dns defaultDns(const DeploymentSettings &deployment) {
  const QString firstResolver = deployment.dnsOverHttps.value(0);
  Dns dns;
  dns.defaultNameserver = deployment.plainDns;
  dns.fakeIpFilter = deployment.fakeIpFilter;
  dns.nameserverPolicy = deployment.nameserverPolicy;
  dns.nameserverPolicy.insert("geosite:cn", firstResolver);
  dns.nameserver = deployment.dnsOverHttps;
  dns.fallback = deployment.dnsOverTls;
  dns.proxyServerNameserver = {firstResolver};
  dns.fallbackFilter.domain = deployment.fallbackDomains;
  return dns;
}

Config storedConfigDefaults(const DeploymentSettings &deployment) {
  Config config;
  config.appSettingProps.testUrl = deployment.defaultTestUrl;
  config.networkProps.bypassDomain = deployment.bypassDomains + localBypassDomains();
  config.themeProps.primaryColor = 0xFF08749F;
  config.patchClashConfig.dns = defaultDns(deployment);
  config.patchClashConfig.geoXUrl = {{GeoResource::MMDB, deployment.geoData + "geoip.metadb"},
                                     {GeoResource::ASN, deployment.geoData + "GeoLite2-ASN.mmdb"},
                                     {GeoResource::GEOIP, deployment.geoData + "geoip.dat"},
                                     {GeoResource::GEOSITE, deployment.geoData + "geosite.dat"}};
  return config;
}

Config defaultConfig(const DeploymentSettings &deployment) {
  Config config = storedConfigDefaults(deployment);
  config.patchClashConfig.mixedPort = defaultMixedPort;
  return config;
}

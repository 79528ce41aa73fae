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
  static PlainFields fields();
};

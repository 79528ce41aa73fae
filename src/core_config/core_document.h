#pragma once

#include "generated_core_config.h"
#include "records/app_settings.h"
#include "records/core_settings.h"
#include "records/network_settings.h"
#include "records/rules.h"

// All that the core's document is made of.
struct CoreConfigInputs {
  QString profilesDirectory;  // the core keeps what it loads for the profile's providers below it
  qint64 profileId = 0;
  Json profileConfig = Json::object();
  PatchClashConfig patch;  // the user's settings, which are laid over the profile
  NetworkProps network;
  bool forceAppDns = false;             // the profile's own DNS section doesn't count
  QList<ProxyGroup> customProxyGroups;  // instead of the profile's
  QList<Rule> customRules;              // instead of the profile's
  QList<Rule> addedRules;               // before the profile's
  QString defaultUserAgent;
  QString defaultTestUrl;
  std::optional<ChainProxyConfig> chainProxy;
  QString globalSelection;  // the member that the user chose in the group GLOBAL
  QStringList subscriptionHosts;
};

struct CoreConfigOutput : GeneratedCoreConfig {
  int replacedTargetCount = 0;  // rules whose target didn't exist
};

// Makes the document in YAML. The profile's keys keep their order; equal inputs give equal bytes. Throws FormatError
// when the profile has parts of the wrong kind.
CoreConfigOutput generateCoreConfig(CoreConfigInputs inputs);

// Tells documents apart, and names the files of providers on people's disks.
QString configDigest(const QByteArray &text);

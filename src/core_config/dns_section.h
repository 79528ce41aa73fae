#pragma once

#include "json.h"
#include "records/core_settings.h"

// The core asks the computer's own name servers under this address.
inline const QString systemResolver = "system://";

// Several addresses in one of the user's texts, as in "1.1.1.1, 8.8.8.8", become a list; a single one stays a text.
Json addressesFromText(const QString &text);

struct DnsChoice {
  bool forceAppDns = false;  // the user's settings stand in for the profile's section even if that is switched on
  bool appendSystemDns = false;
};

// Writes how the core resolves names. Local ones always keep their real addresses.
void writeDnsSection(Json &document, const Dns &settings, DnsChoice choice);

QStringList fakeIpFilterOf(const Json &dns);

#pragma once

#include "json.h"
#include "records/core_settings.h"

struct NetworkProps;

// Domains that the user wants reached without the proxy.

// The entry is a name, a pattern such as "*.example.com", an address, or "<local>".
bool isValidBypassDomain(const QString &entry);

// The server that answers for these domains: an address, with a port if wanted, or "system://", for which an empty text
// stands too.
bool isValidBypassDnsServer(const QString &server);

// What the core's rules call these domains. Entries that are no domains are left out.
QStringList bypassDomainsToRules(const QStringList &entries);

// In rule mode the core gets the domains as a rule provider, to which rules, DNS policy and fake-IP filter then refer.
// Throws FormatError if the user's DNS server is none.
void applyBypassDomainRouting(Json &document, QStringList &rules, Mode mode, const NetworkProps &network);

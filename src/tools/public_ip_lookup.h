#pragma once

#include "deployment.h"
#include "http_request_service.h"
#include "records/view_states.h"

// Asks all services at once under which address the world sees this computer. The first answer that also knows the
// place counts, else the first one at all; none if nobody answers within 10 s. It ends with its owner.
QCoro::Task<std::optional<IpInfo>> lookupPublicIp(HttpRequestService &http, QList<Deployment::IpService> services,
                                                  QObject *owner);

// What a service tells; `reader` is the form of its answers. Throws FormatError.
IpInfo readIpInfo(const QString &reader, const Json &answer);

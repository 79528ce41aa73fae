#pragma once

#include <QString>
#include <optional>

// The number of an IPv4 address in its usual form: four decimal parts from 0 to 255, without leading zeros and with
// nothing around them. (QHostAddress takes "127.1" and "1.2.3.4 " for addresses, and reads "010.1.1.1" as 8.1.1.1.)
std::optional<quint32> ipv4FromText(const QString &text);

// An IPv6 address alone, without brackets, zone or prefix length.
bool isIpv6Address(const QString &text);

inline bool isIpAddress(const QString &text) { return ipv4FromText(text) || isIpv6Address(text); }

inline bool isPort(int number) { return number >= 1 && number <= 65535; }

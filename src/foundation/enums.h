#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>

#include "enum_text.h"

// The enumerations of the whole program. In QML they are reached by name: Tarsil.Mode.global.
namespace Tarsil {
Q_NAMESPACE
QML_ELEMENT

// Outbound mode; a switch goes through the values in this order.
enum class Mode { rule, global, direct };
Q_ENUM_NS(Mode)

enum class DnsMode { normal, fakeIp, redirHost, hosts };
Q_ENUM_NS(DnsMode)

}  // namespace Tarsil
using namespace Tarsil;

template <>
inline constexpr std::array storedTexts<DnsMode>{
    EnumText{DnsMode::normal, "normal"}, EnumText{DnsMode::fakeIp, "fake-ip"},
    EnumText{DnsMode::redirHost, "redir-host"}, EnumText{DnsMode::hosts, "hosts"}};

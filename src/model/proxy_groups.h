#pragma once

#include "records/groups.h"

// The rules over proxy groups that many folders share.

// The entry through which the traffic leaves by a proxy of the user's own. Further ones have a number behind the name.
inline const QString chainProxyName = "塔希链式代理";
bool isChainProxyGroupName(const QString &name);

// Whether the core picks the group's node itself, by latency.
bool isAutoTestGroupType(GroupType type);

const Group *findGroupByName(const QList<Group> &groups, const QString &name);

// The member that a group stands for when the user has chosen this one; both may be empty.
QString effectiveGroupMember(const Group &group, const QString &selection);

// Follows the choices from a group to the node that is used in the end. The name of a node leads to itself.
SelectedProxyState resolveLeafProxy(const QString &name, const QList<Group> &groups,
                                    const OrderedMap<QString, QString> &selectedMap);

// The groups that the traffic of this one passes by what was chosen in each, itself first.
QList<const Group *> groupsOnWay(const QString &name, const QList<Group> &groups,
                                 const OrderedMap<QString, QString> &selectedMap);

// The first text that isn't blank, trimmed; empty if there is none.
QString firstNonBlankText(const QStringList &texts);

#pragma once

#include "records/groups.h"

// What a member of a group is: a node, another group, a built-in target, or a remark of the subscription's seller.

const Proxy *findGroupMember(const Group &group, const QString &name);  // null if there is none

// The form in which names and types are compared: "url-test" and "URLTest" are both "urltest".
QString normaliseProxyToken(const QString &text);

bool isGroupEntry(const Proxy &member);
bool isSpecialTarget(const Proxy &member);  // such as DIRECT, and the way out through a proxy of the user's own
bool isConcreteNodeEntry(const Proxy &member);
bool isNodeless(const QString &target);  // DIRECT, REJECT and the like, as rules name them

// Subscriptions carry remaining traffic, expiry and addresses as if they were nodes.
bool isSubscriptionInfo(const QString &name);

// Whether selectableGroupMembers() gives any, without a look at all of them.
bool hasSelectableMember(const Group &group, const QList<Group> &groups);

// The members that pages show as nodes.
QList<Proxy> selectableGroupMembers(const QList<Proxy> &members, const QList<Group> &groups);

#pragma once

#include "live_state.h"

enum class ProxiesSortType;

// What the order of a group's nodes depends on besides the core's own.
struct GroupOrder {
  ProxiesSortType sortType{};
  DelayTable delays;
  OrderedMap<QString, QString> selectedMap;
  QString testUrl;  // for groups without one
};

// The groups of the core's list, in its order, each with its members. Throws FormatError when an entry makes no sense.
QList<Group> buildProxyGroupsFromCoreReply(const CoreProxiesResponse &reply, const GroupOrder &order);

// By latency, tested nodes come first, then those without a test, then those that failed.
void sortGroupMembers(QList<Group> &groups, const GroupOrder &order);

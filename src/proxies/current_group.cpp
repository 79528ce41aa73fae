#include "current_group.h"

#include "app_state.h"

#include "connection.h"
#include "group_members.h"
#include "proxy_controller.h"
#include "proxy_groups.h"
#include "records/settings.h"
#include "shown_groups.h"

// The core may have been given a document whose groups it hasn't told yet.
static bool isKnownExit(const QString &name, const QList<Group> &groups) {
  const auto isMember = [&](const Group &group) { return findGroupMember(group, name) != nullptr; };
  const bool isBuiltIn = !name.isEmpty() && isSpecialTarget({.name = name, .type = "node"});
  return isBuiltIn || findGroupByName(groups, name) || std::any_of(groups.begin(), groups.end(), isMember);
}

CurrentGroup::CurrentGroup(const AppState &state, const SetupActionController &connection,
                           const ProxyController &controller)
    : controller(controller),
      groupProvider([&state] {
        const std::optional<Profile> profile = state.currentProfileProvider.read();
        const QString name = profile ? profile->currentGroupName.value_or(QString()) : QString();
        const QList<Group> groups = shownGroups(state);
        const Group *group = pickCurrentGroup(groups, name);
        return group ? *group : Group();
      }),
      membersProvider([this] { return groupProvider.read().all; }),
      nodesProvider([this, &state] {
        QStringList names;
        for (const Proxy &node : selectableGroupMembers(membersProvider.read(), state.groupsProvider.read()))
          names.append(node.name);
        return names;
      }),
      carrierProvider([this, &state, &connection] {
        if (state.patchClashConfigProvider.read().mode == Mode::direct) return QString();
        const QString exit = connection.appliedExit().value_or(QString());
        return isKnownExit(exit, state.groupsProvider.read()) ? exit : groupProvider.read().name;
      }),
      usedProvider([this, &state, &controller] {
        const QList<Group> &groups = state.groupsProvider.read();
        if (groups.isEmpty()) return SelectedProxyState();  // the core hasn't told them
        return resolveLeafProxy(carrierProvider.read(), groups, controller.choicesProvider.read());
      }) {}

bool CurrentGroup::leadsToNode() const {
  const QString node = usedProvider.read().proxyName;
  return !isSubscriptionInfo(node) && node != "COMPATIBLE";  // that is what an empty group has, and leads out directly
}

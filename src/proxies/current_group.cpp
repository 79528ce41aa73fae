#include "current_group.h"

#include "app_state.h"
#include "connection.h"
#include "group_members.h"
#include "proxy_controller.h"
#include "proxy_groups.h"
#include "shown_groups.h"

// The core may have been given a document whose groups it hasn't told yet. And where all that fits no rule goes
// directly, the rules send the rest by the group in which the user chooses.
static bool isExitWithNode(const QString &name, const QList<Group> &groups) {
  const auto isMember = [&](const Group &group) { return findGroupMember(group, name) != nullptr; };
  return !isNodeless(name) &&
         (isChainProxyGroupName(name) || findGroupByName(groups, name) || std::ranges::any_of(groups, isMember));
}

CurrentGroup::CurrentGroup(const AppState &state, const SetupActionController &connection,
                           const ProxyController &controller)
    : controller(controller),
      groupProvider([&state] {
        const QList<Group> shown = shownGroups(state);
        const Profile profile = state.currentProfileProvider.read().value_or(Profile());
        const Group *group = pickCurrentGroup(shown, profile, state.groupsProvider.read());
        return group ? *group : Group();
      }),
      membersProvider([this] { return groupProvider.read().all; }),
      nodesProvider([this, &state] {
        QStringList names;
        for (const Proxy &node : selectableGroupMembers(membersProvider.read(), state.groupsProvider.read()))
          names.append(node.name);
        return names;
      }),
      exitProvider([&connection] { return connection.appliedExit().value_or(QString()); }),
      // Qt 6.4 crashes if a value rests on more than four others, or now on these and now on those.
      carrierProvider([this, &state] {
        const Mode mode = state.patchClashConfigProvider.read().mode;
        const QString exit = exitProvider.read();
        const QString first = groupProvider.read().name;
        const bool hasNode = isExitWithNode(exit, state.groupsProvider.read());
        return mode == Mode::direct ? QString() : hasNode ? exit : first;
      }),
      usedProvider([this, &state, &controller] {
        const QString carrier = carrierProvider.read();
        const auto choices = controller.choicesProvider.read();
        const QList<Group> &groups = state.groupsProvider.read();
        // Without groups the core hasn't told them yet.
        return groups.isEmpty() ? SelectedProxyState() : resolveLeafProxy(carrier, groups, choices);
      }) {}

bool CurrentGroup::leadsToNode() const {
  const QString node = usedProvider.read().proxyName;
  // The first is what an empty group has, and leads out directly; a group against advertising may begin with the other.
  return !isSubscriptionInfo(node) && node != "COMPATIBLE" && node != "REJECT";
}

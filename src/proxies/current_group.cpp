#include "current_group.h"

#include "app_state.h"

#include "group_members.h"
#include "shown_groups.h"

CurrentGroup::CurrentGroup(const AppState &state)
    : groupProvider([&state] {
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
      }) {}

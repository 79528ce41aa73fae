#pragma once

#include "records/core_settings.h"
#include "records/groups.h"

// Ways through the groups, as the core reports them and the user has chosen in them: to the node that one uses, and to
// the choices by which it would use another. They never lead through groups that spread their traffic or chain nodes.

using SelectedMap = OrderedMap<QString, QString>;  // from group to member

// Three rules say which member of a group is chosen; effectiveGroupMember() is the one for views. For a hand-over the
// user's choice comes first, as long as it is still a member; to undo something, what the core uses.
QString storedChoiceOf(const Group &group, const SelectedMap &selectedMap);
QString liveChoiceOf(const Group &group, const SelectedMap &selectedMap);

// The node that the group uses in the end.
std::optional<QString> resolveGroupLeaf(const QList<Group> &groups, const QString &groupName,
                                        const SelectedMap &selectedMap);

// A node, and what has to be chosen in which group to get there, from the outermost on.
struct SelectionInheritance {
  QString nodeName;
  SelectedMap selections;
};
// How the target comes to use the same node as the source, which is a group or a node. None if it can't.
std::optional<SelectionInheritance> inheritSelection(const QList<Group> &groups, const SelectedMap &selectedMap,
                                                     const QString &source, const QString &target);

// A group in which routing may start: one that the user chooses in, and that pages show.
bool isSelectableSelectorGroup(const Group &group);

// The group that the traffic of rule mode starts from: that of the connection, else the saved one, else the first.
const Group *chooseRuleModeGroup(const QList<Group> &groups, const QString &connectionGroup, const QString &savedGroup);

// Where traffic leaves by a node in rule mode: `exit` is for all that fits no rule. If that is DIRECT, it is the group
// that was saved or, of those that lead to a node as they are chosen in, the first.
QString exitWithNode(const QString &exit, const QList<Group> &groups, const QString &savedGroup,
                     const SelectedMap &selectedMap);

// Whether a stored routing still leads to a node.
struct SavedRouting {
  Mode mode = Mode::rule;
  QString groupName;
  SelectedMap selectedMap;
};
bool isSavedRoutingUsable(const SavedRouting &routing, const QList<Group> &groups, const QString &connectionGroup);

#pragma once

#include "selection_paths.h"

// A Hong Kong node, and what has to be chosen in which group to get there.
struct HongKongCandidate {
  QString nodeName;
  QString rootGroupName;  // where the way begins
  SelectedMap selections;
  bool operator==(const HongKongCandidate &) const = default;
};

// The nodes that an automatic choice may take, the one in use first. In rule mode they are those of the first group
// that has any, beginning with the preferred one.
QList<HongKongCandidate> findHongKongCandidates(const QString &preferredGroup, const QList<Group> &groups, Mode mode,
                                                const SelectedMap &selectedMap);

#pragma once

#include "records/groups.h"
#include "selection_paths.h"

// What the traffic leaves by when a diagnostic begins.
struct DiagnosticSelection {
  Mode mode = Mode::rule;
  QString group = {};       // empty if there is none
  QString node = {};        // empty if nobody can tell
  QString chainProxy = {};  // behind that node, if one is running

  // The carrier is the group or node that takes the traffic which fits no rule.
  static DiagnosticSelection compute(const QString &carrier, const QList<Group> &groups, Mode mode,
                                     const SelectedMap &selectedMap);
  bool operator==(const DiagnosticSelection &) const = default;
};

#pragma once

#include "core_api.h"
#include "keyed_timers.h"
#include "records/core_settings.h"
#include "records/groups.h"

struct AppState;

// The core's groups and providers as the program shows them.
class CoreGroups : public QObject {
  Q_OBJECT
 public:
  CoreGroups(AppState &state, const CoreApi &api);

  // Neither ever fails: while the core can't tell a list, the former one stays.
  QCoro::Task<> updateGroups();
  void scheduleGroupsUpdate();  // once, after the last of several calls

  QCoro::Task<> refreshProxyProviders();

  // Lets the core take over its file anew, with the members that the groups shall use: those of the profile, or of the
  // current one, for this mode or the present one. Throws what the core has against it.
  QCoro::Task<> setUpCore(std::optional<Profile> profile = {}, std::optional<Mode> mode = {}) const;

 private:
  QCoro::Task<QList<Group>> loadProxyGroups();

  AppState &m_state;
  const CoreApi &m_api;
  Debouncer<> m_later;
  int m_asked = 0;
  int m_stored = 0;  // the newest refresh whose list is shown
  Existence m_exists;
};

// Which member each group uses, and how nodes are tested: what the core gets with a new document. Without a profile
// or mode, the present one counts.
CoreSelectionParams buildCoreSelectionParams(const AppState &state, const std::optional<Profile> &profile = {},
                                             const std::optional<Mode> &mode = {});

#pragma once

#include "app_log.h"
#include "core_groups.h"
#include "core_surroundings.h"
#include "keyed_timers.h"

struct AppState;

// Spreads what the core tells into the program's state, and tells the user what he should know.
class CoreEvents : public QObject {
  Q_OBJECT
 public:
  CoreEvents(AppState &state, const CoreApi &api, CoreGroups &groups, const CoreSurroundings &surroundings);

  // An event that makes no sense is logged and dropped.
  void take(const CoreEvent &event);

 private:
  void dispatch(const CoreEvent &event);
  void switchLog();
  void takeLog(Log entry);
  void takeCrash(const QString &message);
  void takeGeoUpdate(const Json &data);
  QCoro::Task<> reloadProvider(QString name);
  void updateGroupsSoon(const QString &reason);

  AppState &m_state;
  const CoreApi &m_api;
  CoreGroups &m_groups;
  const CoreSurroundings m_surroundings;
  Debouncer<> m_later;
  Existence m_exists;
};

#pragma once

#include "announcement.h"
#include "shared_task.h"

class AppController;
struct AppState;
class XboardApiClient;

// What the operator has announced to the account that is signed in. A list serves for five minutes, since it is asked
// for each time the connection starts.
class AnnouncementRepository : public QObject {
  Q_OBJECT
 public:
  AnnouncementRepository(const AppState &state, AppController &app, XboardApiClient &api, Clock now);

  // With force for who asks himself: he gets what there is now. Throws XboardAuthException, or whatever kept the
  // request from being sent.
  QCoro::Task<QList<Announcement>> query(Wanted stillWanted, bool force = false);

 private:
  const AppState &m_state;
  XboardApiClient &m_api;
  SharedTask<QList<Announcement>> m_announcements;
};

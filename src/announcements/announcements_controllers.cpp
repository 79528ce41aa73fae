#include "announcements_controllers.h"

#include "account_controllers.h"
#include "announcement_presenter.h"
#include "auth_session_controller.h"
#include "backend_controllers.h"
#include "site_message_controller.h"

struct AnnouncementsControllers::Parts {
  AnnouncementPresenter announcements;
  SiteMessageController messages;
};

AnnouncementsControllers::AnnouncementsControllers(const Services &services, BackendControllers &backend,
                                                   AccountControllers &account, Clock now)
    : m_parts(new Parts{.announcements{services, backend.api, now}, .messages{services, backend.api, now}}) {
  connect(&account.session, &AuthSessionController::announcementCheckWanted, &m_parts->announcements,
          &AnnouncementPresenter::requestCheck);
}

AnnouncementsControllers::~AnnouncementsControllers() = default;

AnnouncementPresenter *AnnouncementsControllers::announcements() const { return &m_parts->announcements; }
SiteMessageController *AnnouncementsControllers::messages() const { return &m_parts->messages; }

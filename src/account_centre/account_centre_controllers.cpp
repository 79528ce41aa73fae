#include "account_centre_controllers.h"

#include "account_center_controller.h"
#include "account_controllers.h"
#include "account_header_controller.h"
#include "auth_session_controller.h"
#include "backend_controllers.h"
#include "commerce_controllers.h"
#include "login_ip_controller.h"

// Each is made of those before it.
struct AccountCentreControllers::Parts {
  Parts(const Services &services, BackendControllers &backend, AuthSessionController &session,
        SubscriptionSnapshotState &snapshots, Clock now)
      : header(services.state, services.dialogs, services.toasts, now, [&session] { return session.logout(); }),
        requests(backend.api),
        logins(services, requests),
        account(services, requests, session, snapshots, logins) {}

  AccountHeaderController header;
  AccountRequests requests;
  LoginIpController logins;
  AccountCenterController account;
};

AccountCentreControllers::AccountCentreControllers(const Services &services, BackendControllers &backend,
                                                   AppearanceController &appearance,
                                                   AnnouncementsControllers &announcements,
                                                   CommerceControllers &commerce, SupportControllers &support,
                                                   SubscriptionSnapshotState &snapshots, Clock now)
    : m_parts(std::make_unique<Parts>(services, backend, commerce.account()->session, snapshots, now)),
      m_appearance(appearance),
      m_announcements(announcements),
      m_commerce(commerce),
      m_support(support) {}

AccountCentreControllers::~AccountCentreControllers() = default;

AccountHeaderController *AccountCentreControllers::header() const { return &m_parts->header; }
AccountCenterController *AccountCentreControllers::account() const { return &m_parts->account; }
LoginIpController *AccountCentreControllers::logins() const { return &m_parts->logins; }

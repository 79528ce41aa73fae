#include "account_centre_controllers.h"

#include "account_header_controller.h"
#include "services.h"

struct AccountCentreControllers::Parts {
  AccountHeaderController header;
};

AccountCentreControllers::AccountCentreControllers(const Services &services, AppearanceController &appearance,
                                                   CommerceControllers &commerce,
                                                   const AccountCentreSurroundings &surroundings, Clock now)
    : m_parts(new Parts{.header{services.state, services.dialogs, services.toasts, now, surroundings.logout}}),
      m_appearance(appearance),
      m_commerce(commerce) {}

AccountCentreControllers::~AccountCentreControllers() = default;

AccountHeaderController *AccountCentreControllers::header() const { return &m_parts->header; }

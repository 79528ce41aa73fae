#include "account_controllers.h"

#include "auth_session_controller.h"
#include "backend_controllers.h"
#include "login_requests.h"
#include "remembered_login_service.h"

// Each is made of those before it.
struct AccountControllers::Parts {
  Parts(AppState &state, AppController &app, Preferences &preferences, LocalSecretStore &secrets,
        BackendControllers &backend, SubscriptionSnapshotState &snapshots, const SignInSurroundings &surroundings)
      : store(preferences, secrets),
        remembered(store),
        requests(backend.api, backend.gateway, preferences),
        session({.state = state,
                 .app = app,
                 .preferences = preferences,
                 .store = store,
                 .remembered = remembered,
                 .requests = requests,
                 .gateway = backend.gateway,
                 .snapshots = snapshots,
                 .surroundings = surroundings}) {}

  CredentialStore store;
  RememberedLoginService remembered;
  LoginRequests requests;
  AuthSessionController session;
};

AccountControllers::AccountControllers(AppState &state, AppController &app, Preferences &preferences,
                                       LocalSecretStore &secrets, BackendControllers &backend,
                                       SubscriptionSnapshotState &snapshots, const SignInSurroundings &surroundings)
    : m_parts(std::make_unique<Parts>(state, app, preferences, secrets, backend, snapshots, surroundings)),
      session(m_parts->session) {}

AccountControllers::~AccountControllers() = default;

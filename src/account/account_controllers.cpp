#include "account_controllers.h"

#include "account_header_controller.h"
#include "backend_controllers.h"
#include "login_page_controller.h"
#include "login_requests.h"
#include "remembered_login_service.h"
#include "toast_host.h"

static LoginActions actionsOf(AuthSessionController &session) {
  return {
      .login = [&](QString email, QString password,
                   LoginChoices choices) { return session.login(email, password, choices); },
      .rememberedLogin = [&](QString email, LoginChoices choices) { return session.rememberedLogin(email, choices); },
      .forgetRememberedLogin = [&] { session.forgetRememberedLogin(); },
      .disableAutomaticLogin = [&] { session.disableAutomaticLogin(); }};
}

// Each is made of those before it.
struct AccountControllers::Parts {
  Parts(AppState &state, AppController &app, Preferences &preferences, LocalSecretStore &secrets,
        BackendControllers &backend, SubscriptionSnapshotState &snapshots, Dialogs &dialogs, ToastHost &toasts,
        const SignInSurroundings &surroundings)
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
                 .surroundings = surroundings}),
        login(session.formProvider, actionsOf(session), toasts),
        header(state, dialogs, toasts, &std::chrono::system_clock::now, [this] { return session.logout(); }) {
    QObject::connect(&session, &AuthSessionController::noticeWanted, &toasts, &ToastHost::showNow);
  }

  CredentialStore store;
  RememberedLoginService remembered;
  LoginRequests requests;
  AuthSessionController session;
  LoginPageController login;
  AccountHeaderController header;
};

AccountControllers::AccountControllers(AppState &state, AppController &app, Preferences &preferences,
                                       LocalSecretStore &secrets, BackendControllers &backend,
                                       SubscriptionSnapshotState &snapshots, Dialogs &dialogs, ToastHost &toasts,
                                       const SignInSurroundings &surroundings)
    : m_parts(
          std::make_unique<Parts>(state, app, preferences, secrets, backend, snapshots, dialogs, toasts, surroundings)),
      session(m_parts->session) {}

AccountControllers::~AccountControllers() = default;

LoginPageController *AccountControllers::login() const { return &m_parts->login; }
AccountHeaderController *AccountControllers::header() const { return &m_parts->header; }

void AccountControllers::retranslate() {
  emit m_parts->login.changed();
  emit m_parts->header.changed();
}

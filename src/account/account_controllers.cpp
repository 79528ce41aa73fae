#include "account_controllers.h"

#include "account_header_controller.h"
#include "backend_controllers.h"
#include "login_page_controller.h"
#include "login_requests.h"
#include "offline_cache.h"
#include "offline_mode_panel_controller.h"
#include "remembered_login_service.h"
#include "toast_host.h"

static LoginActions actionsOf(AuthSessionController &session) {
  return {
      .login = [&](QString email, QString password,
                   LoginChoices choices) { return session.login(email, password, choices); },
      .rememberedLogin = [&](QString email, LoginChoices choices) { return session.rememberedLogin(email, choices); },
      .forgetRememberedLogin = [&] { session.forgetRememberedLogin(); },
      .disableAutomaticLogin = [&] { session.disableAutomaticLogin(); },
      .enterOfflineMode = [&] { return session.enterOfflineMode(); }};
}

// Each is made of those before it.
struct AccountControllers::Parts {
  Parts(AppState &state, AppController &app, Preferences &preferences, LocalSecretStore &secrets,
        BackendControllers &backend, SubscriptionSnapshotState &snapshots, Dialogs &dialogs, ToastHost &toasts,
        const SignInSurroundings &surroundings, Clock now)
      : store(preferences, secrets),
        remembered(store),
        cache(preferences, now),
        requests(backend.api, backend.gateway, preferences),
        session({.state = state,
                 .app = app,
                 .preferences = preferences,
                 .store = store,
                 .remembered = remembered,
                 .offline = cache,
                 .requests = requests,
                 .gateway = backend.gateway,
                 .device = backend.device,
                 .snapshots = snapshots,
                 .surroundings = surroundings}),
        login(session.formProvider, actionsOf(session), toasts),
        header(state, dialogs, toasts, now, [this] { return session.logout(); }),
        offline(state, session, dialogs) {
    QObject::connect(&session, &AuthSessionController::noticeWanted, &toasts, [this, &toasts](const QString &text) {
      notice = text;
      toasts.showNow(text);
    });
    // Why somebody didn't get in no longer matters once he is.
    const auto withdraw = [this, &toasts] { toasts.withdraw(notice); };
    QObject::connect(&session, &AuthSessionController::stageChanged, &toasts, withdraw);
    QObject::connect(&state.offlineModeProvider, &AnyProvider::changed, &session, withdraw);
  }

  CredentialStore store;
  RememberedLoginService remembered;
  OfflineCacheStore cache;
  LoginRequests requests;
  AuthSessionController session;
  LoginPageController login;
  AccountHeaderController header;
  OfflineModePanelController offline;
  QString notice;
};

AccountControllers::AccountControllers(AppState &state, AppController &app, Preferences &preferences,
                                       LocalSecretStore &secrets, BackendControllers &backend,
                                       SubscriptionSnapshotState &snapshots, Dialogs &dialogs, ToastHost &toasts,
                                       const SignInSurroundings &surroundings, Clock now)
    : m_parts(std::make_unique<Parts>(state, app, preferences, secrets, backend, snapshots, dialogs, toasts,
                                      surroundings, now)),
      session(m_parts->session) {}

AccountControllers::~AccountControllers() = default;

LoginPageController *AccountControllers::login() const { return &m_parts->login; }
AccountHeaderController *AccountControllers::header() const { return &m_parts->header; }
OfflineModePanelController *AccountControllers::offline() const { return &m_parts->offline; }

void AccountControllers::retranslate() {
  emit m_parts->login.changed();
  emit m_parts->header.changed();
}

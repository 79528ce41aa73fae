#pragma once

#include <QTest>

#include "../backend/backend_client.h"
#include "account_controllers.h"
#include "auth_session_controller.h"
#include "subscription_snapshot_state.h"

using Stage = AuthSessionController::SignInStage;

inline const QString password = "tarsil-sandbox";
inline constexpr LoginChoices stayIn{true, true};

// One start of the program, as far as the sign-in needs it.
struct Start : BackendClient {
  explicit Start(const SandboxBackend &sandbox) : BackendClient(sandbox.deployment) { follow(); }
  // After a start that has ended, with nobody signed in yet.
  Start(const SandboxBackend &sandbox, std::shared_ptr<const ProgramHome> disk)
      : BackendClient(sandbox.deployment, std::move(disk)) {
    follow();
  }
  Start(const SandboxBackend &sandbox, const Start &former, std::chrono::milliseconds later = {})
      : BackendClient(sandbox.deployment, former.disk), now(former.now + later) {
    follow();
    resultOf(session.begin());
  }
  void follow() {
    QObject::connect(&session, &AuthSessionController::noticeWanted, [this](const QString &text) { notice = text; });
  }
  SignInSurroundings surroundings() {
    return {.restoreNetwork = [this]() -> QCoro::Task<> {
              isNetworkLeftAlone = true;
              if (isNetworkStuck) throw std::runtime_error("stuck");
              co_return;
            },
            .resumeNetwork = [this] { isNetworkLeftAlone = false; },
            .syncSubscriptionProfile = [this](bool) -> QCoro::Task<std::optional<Profile>> {
              if (isSyncRefused) throw std::runtime_error("no profile");
              co_return std::nullopt;
            },
            .accountSources = [] { return QStringList("http://host/s"); },
            .removeProfilesWithUrl = [this](QString) -> QCoro::Task<> {
              profilesRemoved();
              co_return;
            },
            .loadNodes = [this]() -> QCoro::Task<bool> {
              nodes = {{.name = "Tokyo", .type = "ss"}};
              co_return true;
            },
            .knownNodes = [this] { return nodes; },
            .useKeptNodes = [this](QList<ServerNode> kept) { nodes = kept; },
            .isCurrentProfileOf = [this](QString) { return whoseProfile(); },
            .isCurrentProfileOfPlan = [this] { return isProfileOfPlan; }};
  }
  // Until the next start knows it, too.
  void signInForGood(const QString &email) {
    resultOf(session.login(email, password, stayIn));
    QTRY_VERIFY(isSaved());
  }
  // Whether the session is written down for the next start.
  bool isSaved() const { return !session.formProvider.read().sessionEmail.isEmpty(); }
  std::optional<SignedInSession> present() const {
    const auto shared = state.sessionProvider.read();
    return shared ? std::optional(*shared) : std::nullopt;
  }

  QString notice;
  bool isNetworkStuck = false;
  bool isNetworkLeftAlone = false;
  bool isSyncRefused = false;
  bool isProfileOfPlan = true;
  std::function<void()> profilesRemoved = [] {};
  std::optional<QList<ServerNode>> nodes;
  std::function<QCoro::Task<bool>()> whoseProfile = []() -> QCoro::Task<bool> { co_return true; };
  std::chrono::system_clock::time_point now = std::chrono::system_clock::now();
  SubscriptionSummary summary{backend.api, backend.gateway};
  SubscriptionSnapshotState snapshots{summary, state, app};
  AccountControllers account{services, backend, snapshots, surroundings(), [this] { return now; }};
  AuthSessionController &session = account.session;
};

#include "tun_authorization.h"

#include "app_log.h"
#include "app_state.h"
#include "failure_as.h"

TunAuthorization::TunAuthorization(AppState &state, Core core, std::function<void(const QString &text)> tellUser)
    : m_state(state),
      m_core(std::move(core)),
      m_tellUser(std::move(tellUser)),
      m_isNeeded([&state] { return state.isRunningRequestedProvider.read() && state.tunActiveProvider.read(); }) {
  m_isNeeded.listen(&m_isNeeded, [this](bool, bool isNeeded) {
    if (!isNeeded) withdrawQuestion();
  });
}

QCoro::Task<bool> TunAuthorization::authorizeTun(bool tunRequested, Wanted isCurrent) {
  using State = TunAuthorizationState;
  auto &state = m_state.authorizedTunEnableProvider;
  if (!tunRequested || state.read() != State::none) co_return true;

  state.set(State::unauthorized);
  m_question = std::make_unique<QObject>();
  const auto answer = co_await whileWanted(m_exists, outcomeOf(m_core.authorize(m_question.get())));
  if (answer.value == AuthorizeCode::success) m_sessionWithoutRights = m_core.session();
  const bool isStillAsked = m_question && isCurrent() && m_state.tunActiveProvider.read();
  // The user hasn't refused, so the next attempt may ask.
  if ((answer.failure || !isStillAsked) && state.read() == State::unauthorized) state.set(State::none);
  if (!isStillAsked) co_return true;

  const auto *denial = failureAs<ChangeDenied>(answer.failure);
  const AuthorizeCode code = denial ? AuthorizeCode::error : answer.get();
  diagEvent("tun.authorization.completed", {{"platform", "macos"}, {"result", code}, {"tun_requested", true}});
  if (code == AuthorizeCode::error) {
    const QString reason = denial ? denial->what() : "";
    const QString failed = qtTrId("tunActivationFailed");
    m_tellUser(reason.isEmpty() ? failed : qtTrId("labelledValue").arg(failed, reason));
    // Refused: the switch doesn't claim what isn't so.
    m_state.patchClashConfigProvider.update([](PatchClashConfig &core) { core.tun.enable = false; });
    co_return true;
  }
  state.set(State::authorized);
  co_return m_core.session() != m_sessionWithoutRights;
}

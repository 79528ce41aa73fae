#include "desktop_proxy_action_notifier.h"

#include "app_state.h"
#include "records/settings.h"

#include "app_log.h"
#include "failure_type.h"

namespace {

constexpr int lowestPort = 1024;
constexpr int highestPort = 49151;

bool isNumber(const QString &text) {
  return !text.isEmpty() && std::all_of(text.begin(), text.end(), [](QChar c) { return c >= '0' && c <= '9'; });
}

}  // namespace

DesktopProxyActionNotifier::DesktopProxyActionNotifier(AppState &state, PreferenceStore &store, Dialogs &dialogs,
                                                       Actions actions)
    : m_state(state), m_store(store), m_dialogs(dialogs), m_actions(std::move(actions)) {
  const auto dismissWhenChanged = [this](const auto &, const auto &) { dismiss(); };
  state.isStartProvider.listen(this, dismissWhenChanged);
  state.connectionPendingProvider.listen(this, dismissWhenChanged);
  state.currentProfileIdProvider.listen(this, dismissWhenChanged);
  state.patchClashConfigProvider.listen(&PatchClashConfig::mixedPort, this, dismissWhenChanged);
}

void DesktopProxyActionNotifier::dismiss() {
  if (m_dialog) m_dialog->withdraw();
}

QCoro::Task<> DesktopProxyActionNotifier::showFailure(DesktopProxyFailure failure) {
  if (m_isOpen || failure.port != port()) co_return;
  const Wanted wanted = presentSituation();
  m_isOpen = true;
  emit shown();
  const std::optional<Choice> choice = co_await whileWanted(m_exists, chooseRemedy(failure, wanted));
  m_isOpen = false;
  if (!choice || !wanted()) co_return;

  const auto done = co_await whileWanted(m_exists, outcomeOf(carryOut(*choice)));
  if (!done.failure) co_return;
  diagEvent("system_proxy.recovery.failed",
            {{"port", choice->newPort.value_or(failure.port)}, {"error_type", failureType(done.failure)}});
  co_await showFailure(classifyListenerFailure(done.failure, port()));
}

QCoro::Task<std::optional<DesktopProxyActionNotifier::Choice>> DesktopProxyActionNotifier::chooseRemedy(
    DesktopProxyFailure failure, Wanted wanted) {
  QString code = failure.code;
  if (failure.systemError.value_or(0)) code += QStringLiteral(" (%1)").arg(*failure.systemError);
  const QVariant answer = co_await present("ProxyFailureDialog", {{"title", titleOf(failure.kind)},
                                                                  {"explanation", explanationOf(failure.kind)},
                                                                  {"port", failure.port},
                                                                  {"code", code},
                                                                  {"reason", failure.reason},
                                                                  {"offersPort", mayAnotherPortHelp(failure.kind)}});
  if (!answer.isValid()) co_return {};
  const auto remedy = enumFromText<DesktopProxyFailureChoice>(answer.toString());
  if (remedy != DesktopProxyFailureChoice::changePort) co_return Choice{remedy, {}};

  if (!wanted()) co_return {};
  TextCheck check([this](const QString &text) { return portError(text); });
  const QVariant port =
      co_await present("ProxyPortDialog", {{"port", failure.port}, {"check", QVariant::fromValue(&check)}});
  if (!port.isValid()) co_return {};
  co_return Choice{remedy, port.toString().trimmed().toInt()};
}

QCoro::Task<QVariant> DesktopProxyActionNotifier::present(QString dialog, QVariantMap properties) {
  m_dialog = m_dialogs.open("Tarsil/System/" + dialog + ".qml", properties);
  return m_dialog->answered();
}

QCoro::Task<> DesktopProxyActionNotifier::carryOut(Choice choice) {
  if (choice.remedy == DesktopProxyFailureChoice::logs) {
    co_await m_actions.exportDiagnostics();
  } else {
    co_await retryConnection(choice.newPort);
  }
}

QCoro::Task<> DesktopProxyActionNotifier::retryConnection(std::optional<int> newPort) {
  if (newPort && !portError(QString::number(*newPort)).isEmpty()) throw std::invalid_argument("port");
  QCoro::Task<> stopping = m_actions.connection.request(false);
  try {
    co_await prepareRetry(std::move(stopping), newPort, presentSituation());
  } catch (const SupersededRequest &) {
    co_return;
  }
  m_state.networkSettingProvider.update([](NetworkProps &network) { network.systemProxy = true; });
  co_await m_actions.connection.request(true);
}

QCoro::Task<> DesktopProxyActionNotifier::prepareRetry(QCoro::Task<> stopping, std::optional<int> newPort,
                                                       Wanted situation) {
  const Wanted exists = m_exists;
  const Wanted wanted = [=, this] { return situation() && !m_state.isRunningRequestedProvider.read(); };
  co_await whileWanted(wanted, std::move(stopping));
  const SystemProxyOperationResult cleanup = co_await whileWanted(wanted, m_actions.cleanUpProxy(wanted));
  if (!cleanup.success) throw proxyFailureOf(cleanup, port());
  if (!newPort || *newPort == port()) co_return;

  Config config = m_state.configProvider.read();
  config.patchClashConfig.mixedPort = *newPort;
  co_await m_store.saveConfig(config);
  if (!wanted()) {
    throwIfUnwanted(exists);
    co_await m_store.saveConfig(m_state.configProvider.read());
    throw SupersededRequest();
  }
  diagEvent("system_proxy.port.changed", {{"previous_port", port()}, {"port", *newPort}});
  m_state.patchClashConfigProvider.update([&](PatchClashConfig &core) { core.mixedPort = *newPort; });
}

QString DesktopProxyActionNotifier::portError(const QString &text) const {
  const QString digits = text.trimmed();
  const int port = isNumber(digits) ? digits.toInt() : 0;  // 0 for what is too long
  if (port < lowestPort || port > highestPort) return qtTrId("desktopProxyPortRange");
  const PatchClashConfig &core = m_state.patchClashConfigProvider.read();
  if (port == core.mixedPort) return qtTrId("desktopProxyPortUnchanged");
  const QList<int> otherListenerPorts{core.port, core.socksPort, core.redirPort, core.tproxyPort};
  return otherListenerPorts.contains(port) ? qtTrId("desktopProxyPortReserved") : QString();
}

Wanted DesktopProxyActionNotifier::presentSituation() const {
  return [=, this, exists = Wanted(m_exists), isLatestRequest = m_actions.connection.presentRequest(),
          profile = m_state.currentProfileIdProvider.read(), port = port()] {
    return exists() && isLatestRequest() && m_state.currentProfileIdProvider.read() == profile && this->port() == port;
  };
}

int DesktopProxyActionNotifier::port() const { return m_state.patchClashConfigProvider.read().mixedPort; }

#include "chain_proxy_dialog_controller.h"

#include "app_state.h"
#include "dialogs.h"
#include "ip_address.h"
#include "records/app_settings.h"
#include "toast_host.h"

static const ChainProxyConfig *findEntry(const QList<ChainProxyConfig> &entries, const QString &name) {
  const auto found =
      std::find_if(entries.begin(), entries.end(), [&](const ChainProxyConfig &entry) { return entry.name == name; });
  return found == entries.end() ? nullptr : &*found;
}

static QString addressOf(const ChainProxyConfig &entry) {
  return QStringLiteral("%1 · %2:%3").arg(nameOf(entry.protocol).toUpper(), entry.server).arg(entry.port);
}

// The former one knows where its password lies while that can't be read.
static ChainProxyConfig entryFrom(const QVariantMap &fields, const ChainProxyConfig &former) {
  const auto text = [&](const char *field) { return fields[field].toString().trimmed(); };
  ChainProxyConfig entry{.name = text("name"),
                         .protocol = ChainProxyProtocol(fields["protocol"].toInt()),
                         .server = text("server"),
                         .port = text("port").toInt(),
                         .username = text("username"),
                         .password = fields["password"].toString()};
  if (entry.password.isEmpty()) entry.passwordName = former.passwordName;
  return entry;
}

ChainProxyDialogController::ChainProxyDialogController(const ChainProxySwitch::Tools &tools, Dialogs &dialogs,
                                                       ToastHost &toasts)
    : m_state(tools.state),
      m_dialogs(dialogs),
      m_toasts(toasts),
      m_switch(tools),
      m_entries({{"address", [this](const QString &name) {
                    return addressOf(*findEntry(m_state.appSettingProvider.read().chainProxies, name));
                  }}}) {
  connect(&m_state.appSettingProvider, &AnyProvider::changed, this, &ChainProxyDialogController::update);
  update();
}

void ChainProxyDialogController::update() {
  QStringList names;
  for (const ChainProxyConfig &entry : m_state.appSettingProvider.read().chainProxies) names.append(entry.name);
  m_entries.setNames(names);
  emit changed();
}

void ChainProxyDialogController::openChainProxyDialog() {
  m_dialogs.open("Tarsil/Tools/ChainProxyDialog.qml", {{"proxies", QVariant::fromValue(this)}});
}

QString ChainProxyDialogController::activeName() const {
  return m_state.appSettingProvider.read().activeChainProxy().value_or(ChainProxyConfig()).name;
}

void ChainProxyDialogController::saveChainProxyEntry(const QString &name) {
  if (editable()) detach(askForEntry(name));
}

QCoro::Task<> ChainProxyDialogController::askForEntry(QString name) {
  const ChainProxyConfig *edited = findEntry(m_state.appSettingProvider.read().chainProxies, name);
  const ChainProxyConfig former = edited ? *edited : ChainProxyConfig();
  const QVariantMap properties{{"proxies", QVariant::fromValue(this)}, {"entry", toQml(former)}};
  const QVariant answer =
      co_await whileWanted(m_exists, m_dialogs.show("Tarsil/Tools/ChainProxyEntryDialog.qml", properties));
  if (!answer.isValid() || !editable()) co_return;

  const ChainProxyConfig entry = entryFrom(answer.toMap(), former);
  m_state.appSettingProvider.update([&](AppSettingProps &settings) {
    if (name.isEmpty()) settings.chainProxies.append(entry);
    for (ChainProxyConfig &present : settings.chainProxies)
      if (!name.isEmpty() && present.name == name) present = entry;
  });
}

void ChainProxyDialogController::deleteChainProxyEntry(const QString &name) {
  if (editable()) detach(askAndDelete(name));
}

// Its password is nowhere else.
QCoro::Task<> ChainProxyDialogController::askAndDelete(QString name) {
  const auto sure = co_await whileWanted(
      m_exists, m_dialogs.confirm({.text = qtTrId("deleteChainProxyTip").arg(name), .title = qtTrId("delete")}));
  if (sure != true || !editable()) co_return;
  m_state.appSettingProvider.update([&](AppSettingProps &settings) {
    settings.chainProxies.removeIf([&](const ChainProxyConfig &entry) { return entry.name == name; });
  });
}

void ChainProxyDialogController::setChainProxyActive(const QString &name, bool active) {
  if (!m_busyName.isEmpty() || (active && !activeName().isEmpty())) return;
  if (active && m_state.patchClashConfigProvider.read().mode == Mode::direct)
    return m_toasts.showNow(qtTrId("chainProxyDirectModeUnsupported"));
  detach(switchProxy(name, active));
}

QCoro::Task<> ChainProxyDialogController::switchProxy(QString name, bool active) {
  m_busyName = name;
  emit changed();
  const auto outcome =
      co_await whileWanted(m_exists, outcomeOf(m_switch.use(active ? std::optional(name) : std::nullopt)));
  m_busyName.clear();
  emit changed();
  const OrderedMap<ChainProxyOutcome, const char *> texts{
      {ChainProxyOutcome::done, active ? "chainProxyEnabled" : "chainProxyStopped"},
      {ChainProxyOutcome::unreachable, "chainProxyDesktopConnectivityFailed"},
      {ChainProxyOutcome::refused, "chainProxyApplyFailed"},
      {ChainProxyOutcome::broken, "chainProxyRollbackFailed"}};
  m_toasts.showNow(qtTrId(texts.value(outcome.get())));
}

static QString comparable(const QString &name) { return name.trimmed().toLower(); }

bool ChainProxyDialogController::isChainProxyNameTaken(const QString &name, const QString &edited) const {
  const QList<ChainProxyConfig> entries = m_state.appSettingProvider.read().chainProxies;
  return std::any_of(entries.begin(), entries.end(), [&](const ChainProxyConfig &entry) {
    return entry.name != edited && comparable(entry.name) == comparable(name);
  });
}

bool ChainProxyDialogController::isPortText(const QString &text) const { return isPort(text.trimmed().toInt()); }

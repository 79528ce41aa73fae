/*
 * Finds out whether there is a newer version, asks the user about it and carries out the answer.
 * checkAppUpdate runs checkAndPrompt as one shared action; that waits for check, whose outcome
 * take stores in m_status and m_package for the prompt and the properties. m_isWantedByUser lasts
 * for the whole action, so a user can join one that began silently and it then speaks to him.
 */
#include "app_update_controller.h"

#include "app_log.h"
#include "app_update_download_controller.h"
#include "app_version.h"
#include "dialogs.h"
#include "failure_as.h"
#include "failure_type.h"
#include "foreground_action_queue.h"
#include "preferences.h"
#include "web_links.h"

using namespace std::chrono_literals;

// One key for each package, holding a single version: skipping a newer one replaces the older.
static QString ignoredVersionKey(const UpdatePackageInfo &package) {
  return "tarsil.update.ignored_version." + package.packageKey;
}

// A coroutine of its own, so that the address lives in its frame until the browser has been
// opened.
static QCoro::Task<> openInBrowser(const WebLinks &links, QString address) { co_await links.open(address); }

AppUpdateController::AppUpdateController(const Services &services, AppUpdateService &service,
                                         AppUpdateDownloadController &download, const QString &runningVersion,
                                         Clock now)
    : m_services(services),
      m_service(service),
      m_download(download),
      m_runningVersion(runningVersion),
      m_checks({.freshFor = 10min, .backOff = {30s, 60s, 120s, 300s}, .now = now}) {}

AppUpdateController::AppUpdateCheckStatus AppUpdateController::status() const {
  // A running check hides the last outcome, which stays in m_status until take replaces it.
  return m_manualCheck || m_silentCheck ? Status::checking : m_status;
}

QString AppUpdateController::currentVersion() const { return shownVersion(m_runningVersion); }
QString AppUpdateController::newVersion() const { return m_package ? shownVersion(m_package->version) : QString(); }

QCoro::Task<> AppUpdateController::check(bool force) {
  ForegroundActionQueue &queue = m_services.foreground;
  const auto load = [this, force](Wanted wanted) { return m_service.checkForUpdate(m_runningVersion, force, wanted); };
  // Another round follows if the request was superseded: a silent check waits again for the queue
  // to open, a forced one asks again at once.
  for (;;) {
    while (!force && !queue.isOpen()) co_await whileWanted(m_exists, queue.opening());
    // A silent request is wanted until the queue closes next. Comparing counts also notices a
    // queue that has closed and opened again: begun at 4, the request is unwanted from 5 on.
    const Wanted wanted =
        force ? Wanted() : [&queue, closed = queue.closeCount()] { return queue.closeCount() == closed; };
    const auto outcome =
        co_await (force ? m_manualCheck : m_silentCheck).during(m_exists, m_checks.run(load, wanted, force));
    if (failureAs<SupersededRequest>(outcome.failure)) continue;  // its user left meanwhile
    co_return take(outcome);
  }
}

void AppUpdateController::take(const Outcome<AppUpdateCheckResult> &outcome) {
  if (outcome.value) {
    static const QHash<AppUpdateStatus, Status> statuses{{AppUpdateStatus::available, Status::available},
                                                         {AppUpdateStatus::upToDate, Status::upToDate},
                                                         {AppUpdateStatus::unavailable, Status::unavailable}};
    // A status missing from the table would give idle, the first value of the enum.
    m_status = statuses[outcome.value->status];
    // An answer without a package clears the known one, whereas a failure leaves it alone.
    m_package = outcome.value->package;
  } else {
    m_status = failureAs<UpdateServiceUnavailable>(outcome.failure) ? Status::unavailable : Status::failed;
    appLog("check app update failed: " + failureText(outcome.failure), LogLevel::warning);
  }
  emit changed();
}

QCoro::Task<> AppUpdateController::checkAppUpdate(bool manual) {
  // Worked out before the next line sets the flag, or it would be false each time. It holds when a
  // user joins a silent action that isn't asking him yet: the silent check may be waiting or
  // content with an older answer, so a forced one is started. With no action running,
  // checkAndPrompt forces the check itself.
  const bool takesOver = manual && !m_isWantedByUser && m_action.isRunning() && !m_isPromptOpen;
  m_isWantedByUser |= manual;
  if (takesOver) detach(check(true));  // the running action waits for it too
  co_await m_action.run([this] { return checkAndPrompt(); });
}

QCoro::Task<> AppUpdateController::checkAndPrompt() {
  co_await check(m_isWantedByUser);
  if (m_status == Status::available) {
    // The flag is read anew, as a user may have joined during the check. isIgnored needs
    // m_package, which is why it is asked just when a version is available.
    const bool maySpeak = m_isWantedByUser || (m_services.foreground.isOpen() && !isIgnored());
    if (maySpeak) co_await prompt();
  } else if (m_isWantedByUser) {
    const QString text = m_status == Status::upToDate      ? qtTrId("checkUpdateError")
                         : m_status == Status::unavailable ? qtTrId("appUpdateUnavailable")
                                                           : qtTrId("appUpdateFailed");
    co_await whileWanted(m_exists, m_services.dialogs.tell(text, qtTrId("checkUpdate")));
  }
  // Otherwise the next silent action would behave as if the user had asked for it.
  m_isWantedByUser = false;
}

QCoro::Task<> AppUpdateController::prompt() {
  // A copy, because another check can replace m_package while the question is open, and the
  // decision is about the version that was shown.
  const UpdatePackageInfo package = *m_package;
  // Keeps checkAppUpdate from starting a forced check while the user is already being asked.
  m_isPromptOpen = true;
  const QPointer<ViewRequest> question =
      m_services.dialogs.open("Tarsil/Update/AppUpdatePromptDialog.qml", {{"check", QVariant::fromValue(this)},
                                                                          {"headline", package.title},
                                                                          {"currentVersion", currentVersion()},
                                                                          {"newVersion", shownVersion(package.version)},
                                                                          {"notes", package.releaseNotesHtml},
                                                                          {"base", package.downloadUrl}});
  question->outlastSession();
  const QVariant decision = co_await whileWanted(m_exists, question->answered());
  m_isPromptOpen = false;
  // With any other answer nothing is kept, so the same version can be offered again.
  if (decision == "update") {
    m_download.start(package);
    m_download.openDialog();
  } else if (decision == "ignoreVersion") {
    // If this can't be written, the failure is logged and the version will be offered again.
    const auto kept = co_await whileWanted(
        m_exists, outcomeOf(m_services.preferences.write(ignoredVersionKey(package), package.version)));
    if (kept.failure) appLog("check app update action failed: " + failureText(kept.failure), LogLevel::warning);
  }
}

void AppUpdateController::openLink(const QUrl &address) { detach(openInBrowser(m_services.links, address.toString())); }

bool AppUpdateController::isIgnored() const {
  // Compares for equality, not order: having skipped 1.2.0 doesn't hide 1.2.1. Needs m_package to
  // be set.
  return m_services.preferences.readOr(ignoredVersionKey(*m_package), QString()) == m_package->version;
}

#include <QDir>

#include "app_controller.h"
#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "core_api.h"
#include "endpoint.h"
#include "failure_as.h"
#include "failure_type.h"
#include "gateway_errors.h"
#include "preference_failure.h"
#include "profile_changes.h"
#include "profile_list.h"
#include "profiles_action_controller.h"
#include "rules_dao.h"
#include "secure_profile.h"
#include "subscription_download.h"
#include "subscription_source.h"
#include "validate_document.h"

// How a subscription's document becomes the profile's and the core's, and how profiles go.

ProfilesActionController::ProfilesActionController(ProfileTools tools)
    : m_tools(std::move(tools)), m_state(m_tools.state), m_ids(m_tools.now) {
  connect(&m_tools.app, &AppController::accountEnding, this, [this] {
    m_sameAccount = m_accounts.begin();
    m_backOff.clear();
  });
}

QCoro::Task<Profile> ProfilesActionController::renew(Renewal renewal) {
  renewal.wanted = [exists = Wanted(m_exists), mine = renewal.wanted] { return exists() && (!mine || mine()); };
  const qint64 id = renewal.profile.id;
  renewal.isListed = m_state.profileProvider(id).read().has_value();
  ProfileChanges changes(m_state, m_tools.list, m_tools.paths, m_tools.connection, m_exists);
  const auto done = co_await whileWanted(m_exists, outcomeOf(passSteps(renewal, changes)));
  if (done.failure) co_await whileWanted(m_exists, changes.undo());
  if (done.failure || m_state.currentProfileIdProvider.read() != id)
    co_await whileWanted(m_exists, changes.bringCoreInStep());
  // The user is to learn that the disk is full.
  if (failureAs<std::system_error>(done.failure)) throw preferenceFailure("write", done.failure);
  co_return done.get();
}

QCoro::Task<Profile> ProfilesActionController::passSteps(const Renewal &renewal, ProfileChanges &changes) {
  FetchedSubscription fetched = co_await whileWanted(renewal.wanted, renewal.fetch(renewal.profile, renewal.wanted));
  const auto accept = [&] { return acceptDocument(renewal, fetched, changes); };
  const auto write = [&] { return writeProfile(renewal, fetched, changes); };
  if (!isVersion2SourceId(fetched.profile.url)) {
    fetched.profile = co_await accept();
    co_return co_await write();
  }
  const auto size = [&](const Profile &) { return fetched.document.value_or(QByteArray()).size(); };
  fetched.profile = co_await trackGatewayStage("profile_validation", accept, size);
  co_return co_await trackGatewayStage("profile_write", write, size);
}

QCoro::Task<Profile> ProfilesActionController::acceptDocument(const Renewal &renewal, FetchedSubscription fetched,
                                                              ProfileChanges &changes) {
  if (!fetched.document) co_return fetched.profile;
  co_await whileWanted(renewal.wanted, m_tools.connection.startCore(renewal.wanted));
  co_await whileWanted(renewal.wanted, validateDocument(m_tools.core, *fetched.document));
  co_await whileWanted(renewal.wanted, changes.writeFile(fetched.profile.id, *fetched.document));
  fetched.profile.lastUpdateDate = now();
  co_return fetched.profile;
}

QCoro::Task<Profile> ProfilesActionController::writeProfile(const Renewal &renewal, const FetchedSubscription &fetched,
                                                            ProfileChanges &changes) {
  const Profile &before = renewal.profile;
  const auto &listed = m_state.profileProvider(before.id);
  // Over the profile as it is now, since the user has gone on working with it.
  const auto renewed = [&] {
    const std::optional<Profile> &present = listed.read();
    if (present.has_value() != renewal.isListed || (present && present->url != before.url)) throw SupersededRequest();
    return present ? withRenewal(*present, before, fetched.profile) : fetched.profile;
  };

  if (renewal.accountKey)
    co_await whileWanted(renewal.wanted, RulesDao(m_tools.database).bindRulesToAccount(before.id, *renewal.accountKey));
  const bool isForCore = m_state.currentProfileIdProvider.read() == before.id || renewal.becomesCurrent();
  if (isForCore) co_await whileWanted(renewal.wanted, changes.applyToCore(renewed(), renewal.wanted));
  co_await whileWanted(renewal.wanted, changes.store(renewed()));
  if (renewal.becomesCurrent()) changes.makeCurrent(before.id);
  co_return *listed.read();
}

static QCoro::Task<FetchedSubscription> handOver(Profile profile, std::optional<QByteArray> document) {
  co_return {profile, document};
}

QCoro::Task<Profile> ProfilesActionController::syncUrlProfile(QString url, ProfileSyncOptions options) {
  const QUrl address(url);
  if (!isUsableEndpoint(address)) throw std::invalid_argument("Invalid subscription URL");
  const Fetch fetch = [this](Profile found, Wanted wanted) { return fetchSubscription(m_tools.http, found, wanted); };
  co_return co_await sync(address.toString(QUrl::FullyEncoded), fetch, options);
}

QCoro::Task<Profile> ProfilesActionController::syncSecureSourceProfile(SecureProfile source,
                                                                       ProfileSyncOptions options) {
  if (!isVersion2SourceId(source.sourceId)) throw std::invalid_argument("Invalid V2 source");
  const Fetch fetch = [=](Profile found, Wanted) { return handOver(found, source.content); };
  co_return co_await sync(source.sourceId, fetch, options);
}

// What is there already, for another way through the core.
QCoro::Task<Profile> ProfilesActionController::syncKeptProfile(QString url, ProfileSyncOptions options) {
  const Fetch fetch = [](Profile found, Wanted) { return handOver(found, {}); };
  return sync(url, fetch, options);
}

QCoro::Task<Profile> ProfilesActionController::sync(QString url, Fetch fetch, ProfileSyncOptions options) {
  m_refreshes.begin();
  return m_queue.run([=, this] { return syncInTurn(url, fetch, options); });
}

QCoro::Task<Profile> ProfilesActionController::syncInTurn(QString url, Fetch fetch, ProfileSyncOptions options) {
  const Wanted wanted = options.stillWanted;
  throwIfUnwanted(wanted);
  co_await whileWanted(m_exists, removeOthersInTurn(options.accountKey, wanted));
  const Fetch fetchThere = [=](Profile found, Wanted stillWanted) {
    found.url = url;
    return fetch(found, stillWanted);
  };
  const Profile found = co_await whileWanted(m_exists, findOrCreate(url, options));
  const Profile synced = co_await whileWanted(m_exists, renew({.profile = found,
                                                               .fetch = fetchThere,
                                                               .wanted = wanted,
                                                               .accountKey = options.accountKey,
                                                               .becomesCurrent = [] { return true; }}));
  // What follows isn't undone: the new profile stands, and the next sync removes what is left.
  QStringList formerUrls;
  if (options.previousUrl != url) formerUrls.append(options.previousUrl);
  if (isVersion2SourceId(url))
    for (const Profile &profile : m_state.profilesProvider.read())
      if (isVersion2HttpForm(profile.url)) formerUrls.append(profile.url);
  for (const QString &former : formerUrls) co_await whileWanted(m_exists, removeInTurn(former, wanted));
  co_return synced;
}

// The subscription may be listed under the address that it had before.
QCoro::Task<Profile> ProfilesActionController::findOrCreate(QString url, ProfileSyncOptions options) {
  const bool isSecure = isVersion2SourceId(url);
  const QString &previous = options.previousUrl;
  const bool hasMoved =
      isSecure || (isUsableEndpoint(QUrl(previous)) && movedTo(QUrl(url), QUrl(previous)) == QUrl(url));
  const QList<Profile> profiles = m_state.profilesProvider.read();
  for (const QString &address : {url, hasMoved ? previous : QString()}) {
    for (const Profile &profile : profiles) {
      if (address.isEmpty() || profile.url != address) continue;
      const auto owner = co_await ownerOf(profile.id);
      const bool mayBeUnbound = !isSecure || address == url;
      if (!options.accountKey || owner == options.accountKey || (!owner && mayBeUnbound)) co_return profile;
    }
  }
  co_return newProfile(url, options.label);
}

QCoro::Task<Profile> ProfilesActionController::importProfileFromUrl(QString url) {
  const Fetch fetch = [this](Profile profile, Wanted wanted) {
    return fetchSubscription(m_tools.http, profile, wanted);
  };
  // The id may be that of a profile that is gone.
  const auto isNoneCurrent = [this] { return !m_state.currentProfileProvider.read(); };
  return renew({.profile = newProfile(url), .fetch = fetch, .becomesCurrent = isNoneCurrent});
}

QCoro::Task<> ProfilesActionController::removeProfilesOfOthers(std::optional<QString> accountKey, Wanted stillWanted) {
  m_refreshes.begin();
  return m_queue.run([=, this] { return removeOthersInTurn(accountKey, stillWanted); });
}

QCoro::Task<> ProfilesActionController::removeOthersInTurn(std::optional<QString> accountKey, Wanted wanted) {
  if (!accountKey) co_return;
  QList<Profile> others;
  for (const Profile &profile : QList(m_state.profilesProvider.read()))
    if (const auto owner = co_await ownerOf(profile.id); owner && owner != accountKey) others.append(profile);
  co_await whileWanted(m_exists, removeAll(others, wanted));
  for (const Profile &profile : others)
    if (profile.url == m_tools.managedUrl.read()) co_await whileWanted(m_exists, m_tools.managedUrl.forget());
}

QCoro::Task<bool> ProfilesActionController::isCurrentProfileOf(QString accountKey) {
  const std::optional<Profile> current = m_state.currentProfileProvider.read();
  if (!current) co_return false;
  const auto owner = co_await ownerOf(current->id);
  co_return (!owner || owner == accountKey) && m_state.currentProfileIdProvider.read() == current->id;
}

QCoro::Task<std::optional<QString>> ProfilesActionController::ownerOf(qint64 id) {
  return whileWanted(m_exists, RulesDao(m_tools.database).readProfileRuleAccountKey(id).read());
}

// Nobody waits for the end of the connection: the user may have to give a password for it.
void ProfilesActionController::leaveCurrentProfile() {
  m_state.currentProfileIdProvider.set({});
  detach(m_tools.connection.requestConnection(false));
}

QCoro::Task<> ProfilesActionController::removeProfilesWithUrl(QString url, Wanted stillWanted) {
  return m_queue.run([=, this] { return removeInTurn(url, stillWanted); });
}

QCoro::Task<> ProfilesActionController::removeInTurn(QString url, Wanted wanted) {
  QList<Profile> profiles = m_state.profilesProvider.read();
  profiles.removeIf([&](const Profile &profile) { return url.isEmpty() || profile.url != url; });
  co_await whileWanted(m_exists, removeAll(profiles, wanted));
  m_syncedSources.removeAll(url);
}

QCoro::Task<> ProfilesActionController::removeAll(QList<Profile> profiles, Wanted wanted) {
  throwIfUnwanted(wanted);
  const auto isCurrent = [this](const Profile &profile) {
    return profile.id == m_state.currentProfileIdProvider.read();
  };
  if (std::any_of(profiles.begin(), profiles.end(), isCurrent)) leaveCurrentProfile();
  for (const Profile &profile : profiles) {
    throwIfUnwanted(wanted);
    co_await whileWanted(m_exists, removeProfile(profile.id));
  }
}

QCoro::Task<> ProfilesActionController::removeProfile(qint64 id) {
  co_await whileWanted(m_exists, m_tools.list.removeProfile(id));
  QFile::remove(m_tools.paths.profileConfigPath(id));
  if (!m_tools.core.isRunning()) co_return;
  const auto cleared = co_await outcomeOf(m_tools.core.clearEffect(id));
  const QString fault = cleared.failure ? failureText(cleared.failure) : *cleared.value;
  if (!fault.isEmpty()) appLog("the core keeps files of a removed profile: " + fault, LogLevel::warning);
}

void ProfilesActionController::removeStrayFiles() const {
  QDir folder(m_tools.paths.profilesDirectoryPath());
  QStringList stray = folder.entryList({"*.yaml*"}, QDir::Files);
  for (const Profile &profile : m_state.profilesProvider.read())
    stray.removeAll(QFileInfo(m_tools.paths.profileConfigPath(profile.id)).fileName());
  for (const QString &name : stray) folder.remove(name);
}

Profile ProfilesActionController::newProfile(const QString &url, const QString &label) {
  return {.id = m_ids.nextId(), .label = label, .url = url, .autoUpdateDuration = std::chrono::hours(24)};
}

// In whole seconds, as the database keeps them.
QDateTime ProfilesActionController::now() const {
  return QDateTime::fromSecsSinceEpoch(std::chrono::system_clock::to_time_t(m_tools.now()));
}

#include "profile_changes.h"

#include "app_log.h"
#include "app_state.h"
#include "connection.h"
#include "failure_type.h"
#include "profile_list.h"
#include "replaced_file.h"
#include "worker.h"

Profile withRenewal(Profile listed, const Profile &before, const Profile &renewed) {
  if (listed.label == before.label) listed.label = renewed.label;
  listed.url = renewed.url;
  listed.lastUpdateDate = renewed.lastUpdateDate;
  listed.subscriptionInfo = renewed.subscriptionInfo;
  return listed;
}

ProfileChanges::ProfileChanges(AppState &state, ProfileList &list, const AppPaths &paths,
                               SetupActionController &connection, Wanted ownerExists)
    : m_state(state), m_list(list), m_paths(paths), m_connection(connection), m_ownerExists(std::move(ownerExists)) {}

QCoro::Task<> ProfileChanges::writeFile(qint64 id, QByteArray document) {
  const auto file = std::make_shared<ReplacedFile>(m_paths.profileConfigPath(id), document);
  m_undo.push_back([=] { return onWorker([=] { file->putBack(); }); });
  return onWorker([=] { file->write(); });
}

QCoro::Task<> ProfileChanges::applyToCore(Profile profile, Wanted stillWanted) {
  m_coreAsked = true;
  ApplyOptions options{.silent = true, .stillWanted = stillWanted};
  // In the current one, nodes may be chosen until its turn comes.
  if (m_state.currentProfileIdProvider.read() != profile.id) options.profile = profile;
  const auto apply = [options, &connection = m_connection] { return connection.applyConfiguration(options); };
  return m_connection.untilUndisturbed(m_ownerExists, apply);
}

QCoro::Task<> ProfileChanges::store(Profile profile) {
  const std::optional<Profile> former = m_state.profileProvider(profile.id).read();
  co_await whileWanted(m_ownerExists, m_list.putProfile(profile));
  m_undo.push_back([=, this] { return takeBack(profile, former); });
}

QCoro::Task<> ProfileChanges::takeBack(Profile stored, std::optional<Profile> former) {
  const std::optional<Profile> listed = m_state.profileProvider(stored.id).read();
  const bool stands = listed && listed->url == stored.url && listed->lastUpdateDate == stored.lastUpdateDate;
  if (!stands) co_return;
  co_await (former ? m_list.putProfile(withRenewal(*listed, stored, *former)) : m_list.removeProfile(stored.id));
}

void ProfileChanges::makeCurrent(qint64 id) {
  const std::optional<qint64> former = m_state.currentProfileIdProvider.read();
  m_state.currentProfileIdProvider.set(id);
  m_undo.push_back([=, this] { return takeBackCurrent(id, former); });
}

QCoro::Task<> ProfileChanges::takeBackCurrent(qint64 id, std::optional<qint64> former) {
  if (m_state.currentProfileIdProvider.read() == id) m_state.currentProfileIdProvider.set(former);
  co_return;
}

QCoro::Task<> ProfileChanges::undo() {
  for (; !m_undo.empty(); m_undo.pop_back()) {
    const auto undone = co_await whileWanted(m_ownerExists, outcomeOf(m_undo.back()()));
    if (undone.failure)
      appLog("restore profile sync transaction failed: " + failureText(undone.failure), LogLevel::warning);
  }
}

QCoro::Task<> ProfileChanges::bringCoreInStep() {
  // A core that isn't there gets its document when it is needed.
  if (!m_coreAsked || m_state.coreStatusProvider.read() != CoreStatus::connected) co_return;
  const auto applied = co_await whileWanted(m_ownerExists, outcomeOf(m_connection.bringCoreInStep()));
  if (applied.failure)
    diagEvent("subscription.profile.rollback.core_failed", {{"error_type", failureType(applied.failure)}});
}

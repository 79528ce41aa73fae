#include "profile_list.h"

#include <QRegularExpression>

#include "profiles_dao.h"
#include "proxy_groups.h"

QString displayLabel(const Profile &profile) { return firstNonBlankText({profile.label, QString::number(profile.id)}); }

static QString withNextNumber(const QString &label) {
  static const QRegularExpression number("\\((\\d+)\\)\\z");
  const QRegularExpressionMatch found = number.match(label);
  if (!found.hasMatch()) return label + "(1)";
  return label.left(found.capturedStart()) + QStringLiteral("(%1)").arg(found.captured(1).toLongLong() + 1);
}

QString uniqueProfileLabel(const QList<Profile> &profiles, QString label, qint64 id) {
  for (;;) {
    const QString shown = displayLabel({.id = id, .label = label});
    const auto isOther = [&](const Profile &profile) { return profile.id != id && profile.label == shown; };
    if (std::none_of(profiles.begin(), profiles.end(), isOther)) return label;
    label = withNextNumber(shown);
  }
}

static auto findById(QList<Profile> &profiles, qint64 id) {
  return std::find_if(profiles.begin(), profiles.end(), [id](const Profile &profile) { return profile.id == id; });
}

ProfileList::ProfileList(LiveState &state, AppDatabase &database) : m_state(state), m_database(database) {}

void ProfileList::begin() {
  ProfilesDao(m_database).selectAllOrdered().watch(this, [this](const Outcome<QList<Profile>> &stored) {
    if (stored.value) m_state.profilesProvider.set(*stored.value);
  });
}

QCoro::Task<> ProfileList::putProfile(Profile profile) {
  std::optional<Profile> former;
  m_state.profilesProvider.update([&](QList<Profile> &profiles) {
    profile.label = uniqueProfileLabel(profiles, profile.label, profile.id);
    const auto place = findById(profiles, profile.id);
    if (place == profiles.end()) {
      profiles.prepend(profile);
    } else {
      former = std::exchange(*place, profile);
    }
  });
  const auto written = co_await whileWanted(m_exists, outcomeOf(ProfilesDao(m_database).upsertProfile(profile)));
  if (written.failure) putBack(profile, former);
  written.get();
}

QCoro::Task<> ProfileList::removeProfile(qint64 id) {
  const QList<Profile> former = m_state.profilesProvider.read();
  const auto isIt = [id](const Profile &profile) { return profile.id == id; };
  m_state.profilesProvider.update([&](QList<Profile> &profiles) { profiles.removeIf(isIt); });
  const auto written = co_await whileWanted(m_exists, outcomeOf(ProfilesDao(m_database).deleteProfile(id)));
  if (written.failure) {
    const auto place = std::find_if(former.begin(), former.end(), isIt);
    m_state.profilesProvider.update([&](QList<Profile> &profiles) {
      if (place != former.end() && findById(profiles, id) == profiles.end())
        profiles.insert(std::min<qsizetype>(place - former.begin(), profiles.size()), *place);
    });
  }
  written.get();
}

void ProfileList::putBack(const Profile &written, const std::optional<Profile> &former) {
  m_state.profilesProvider.update([&](QList<Profile> &profiles) {
    const auto place = findById(profiles, written.id);
    if (place == profiles.end() || *place != written) return;  // changed since
    if (former)
      *place = *former;
    else
      profiles.erase(place);
  });
}

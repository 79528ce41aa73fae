#pragma once

#include "preferences.h"
#include "records/account.h"

class XboardApiClient;

// Remembers where the account's own profile came from last, over the end of the program too. Empty if nobody knows.
class ManagedProfileUrl {
 public:
  static constexpr const char *key = "xboard.managed_profile_url";  // among the preferences

  explicit ManagedProfileUrl(Preferences &preferences) : m_preferences(preferences) {}

  QString read() const;
  // Throws SupersededRequest if it isn't wanted any more; the former one then stays.
  QCoro::Task<> write(QString url, Wanted stillWanted) const;
  QCoro::Task<> forget() const { return m_preferences.remove(key); }

 private:
  Preferences &m_preferences;
};

// Where a subscription without the gateway can be downloaded: its own address, on the host that serves the account.
// None if the account has no such subscription. Throws FormatError for an address that mustn't be asked.
std::optional<QUrl> resolveV1SubscriptionUrl(const SignedInSession &session);
// The same for a download that begins now, from where the operator serves the account by then; the event log is told.
// Throws SubscriptionV2Exception if there is none.
QCoro::Task<QString> beginV1Download(XboardApiClient &api, std::shared_ptr<const SignedInSession> session);

// Whether the profile with this address is the account's own, which may be listed under another host.
bool isAccountProfile(const QString &url, const SignedInSession &session, const QString &managedUrl);

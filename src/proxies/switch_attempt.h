#pragma once

#include <QPointer>

#include "proxy_controller.h"
#include "records/app_settings.h"
#include "records/profiles.h"

struct AppState;

// One try to change nodes or mode, which takes a while. It watches what the try rests on.
class SwitchAttempt : public QObject {
 public:
  using Counter = int (ProxyController::*)() const;  // which newer work of its kind raises

  SwitchAttempt(const AppState &state, const SetupActionController &connection, const ProxyController &proxies,
                Counter counter, Wanted wanted);

  // It may go on: nobody has asked for something newer, or changed what it rests on.
  bool isCurrent() const { return m_isWanted() && m_isUnchanged(); }
  // What it did in the core may be taken back: profile, account and core are still the same.
  bool isValid() const { return m_proxies && !m_hasCoreChanged && m_isSameAccount(); }
  // The user has chosen a member of the group since. That stays.
  bool isChosenSince(const QString &group) const;

  const std::optional<Profile> profile;
  const Mode mode;
  const std::optional<ChainProxyConfig> ownProxy;
  const std::optional<QString> matchExit;  // where the traffic leaves in rule mode that fits no rule

 private:
  const QPointer<const ProxyController> m_proxies;
  const int m_selections;
  const Wanted m_isWanted;
  Wanted m_isUnchanged;
  Wanted m_isSameAccount;
  bool m_hasCoreChanged = false;
};

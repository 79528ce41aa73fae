#pragma once

#include "hong_kong_choice.h"
#include "saved_routings.h"
#include "startup_connection.h"

struct AppState;
class ModeSwitch;

// Each account that signs in finds its mode and its nodes again. One that has none, or whose nodes are gone, gets a
// node that answers. Then the program connects, if the user has set that. What he does himself meanwhile counts more.
class LoginRouting : public QObject {
 public:
  LoginRouting(const ProxyController::Tools &tools, ProxyController &proxies, ModeSwitch &modes,
               Preferences &preferences, const QString &testUrl);

  // The account is signed in, and its profile will come.
  void begin(bool allowAutoConnect);
  // It has become the current one and the core has it; none if it didn't come. Ends when the node is found.
  QCoro::Task<> finish(std::optional<Profile> profile);
  // For who wants to connect and has no node: ends with the search for one, or takes an automatic group.
  QCoro::Task<> takeAnyNode();
  // The account is about to be signed out.
  QCoro::Task<> leave();
  // Each change is written down by itself. For the end of the program: so is what a full disk has refused.
  void save();

 private:
  enum class Route { none, restored, found };
  struct Owner {
    QString accountKey;  // empty if nothing is kept
    qint64 profileId = 0;
    QString profileUrl;
    bool operator==(const Owner &) const = default;
  };

  QCoro::Task<Route> findRoute(Wanted wanted);
  QCoro::Task<bool> restoreRouting(Wanted wanted);
  QCoro::Task<> applyRouting(const SavedRouting &routing, Wanted wanted);
  QCoro::Task<HongKongSelectionResult> searchNode(Wanted wanted);
  QCoro::Task<> followMode();

  void endSearch();

  Mode modeInUse() const;
  Owner ownerOf(const Profile &profile) const;
  // Since the account signed in.
  bool hasUserChosen() const { return m_proxies.hasChosenSince(m_selections) || hasPressedMode(); }
  bool hasPressedMode() const;
  QCoro::Task<> tellIfFailed(QCoro::Task<> writing);

  const ProxyController::Tools m_tools;
  AppState &m_state;
  const ProxyController &m_proxies;
  ModeSwitch &m_modes;
  Preferences &m_preferences;
  SavedRoutings m_saved;
  HongKongChoice m_hongKong;
  StartupConnection m_startup;

  StillWanted m_runs;
  Wanted m_run = m_runs.begin();
  bool m_connects = false;  // once the node is found
  bool m_isRestoring = false;
  std::optional<SharedResult<>> m_search;  // from a sign-in until the node is found or given up
  Owner m_owner;                           // whose the choices in the current profile are
  int m_selections = 0;
  Mode m_mode = Mode::rule;
  Existence m_exists;
};

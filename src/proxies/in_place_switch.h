#pragma once

#include "selection_paths.h"
#include "switch_attempt.h"

class CoreApi;

// Lets the running core use other members and another mode without a new document. It gets the former ones back if it
// refuses one, or if the attempt is overtaken.
class InPlaceSwitch {
 public:
  InPlaceSwitch(const AppState &state, const CoreApi &api, const SetupActionController &connection,
                const SwitchAttempt &attempt)
      : m_state(state), m_api(api), m_connection(connection), m_attempt(attempt) {}

  // A task for configurationQueue. Gives the settings that the core has now; nobody has written the mode into the
  // program's own yet. Throws why it didn't come to that.
  QCoro::Task<UpdateParams> run(QList<Group> groups, SelectedMap selections, Mode mode);

  // After a failure: whether the core has all of it back.
  bool isRestored() const { return m_isRestored; }

 private:
  QCoro::Task<UpdateParams> change(QList<Group> groups, SelectedMap selections, Mode mode);
  QCoro::Task<> chooseMember(QString group, QString member);
  QCoro::Task<UpdateParams> sendMode(Mode mode);

  QCoro::Task<> restore();
  QCoro::Task<> restoreMode();
  QCoro::Task<> tryTo(QCoro::Task<> restoreOne);

  const AppState &m_state;
  const CoreApi &m_api;
  const SetupActionController &m_connection;
  const SwitchAttempt &m_attempt;

  QList<std::pair<QString, QString>> m_former;  // the members that groups had, as they were changed
  bool m_isModeSent = false;
  bool m_isRestored = true;
};

// The same in its turn. A core that doesn't get all of it back gets its document anew.
QCoro::Task<UpdateParams> switchInPlace(ProxyController::Tools tools, const SwitchAttempt &attempt, QList<Group> groups,
                                        SelectedMap selections, Mode mode);

#pragma once

#include "network_services.h"
#include "password_questions.h"

// Runs the commands that change network settings. If the user may not make the change, the system asks for an
// administrator's password, once: if that was in vain, all further changes fail at once, until the user tries again.
class SettingsWriter {
 public:
  // Its events are named eventName.started and eventName.completed. The user may give his password long after the
  // program was killed. Nothing of ours is set then, and what is noted in a file is given back only while that exists:
  // another run may have done it.
  SettingsWriter(CommandRunner runner, std::chrono::milliseconds limit, QString eventName,
                 std::shared_ptr<PasswordQuestions> questions, QString noteFile = {})
      : m_runner(std::move(runner)),
        m_limit(limit),
        m_eventName(std::move(eventName)),
        m_questions(std::move(questions)),
        m_noteFile(std::move(noteFile)) {}

  // Nobody is asked for what is no longer the aim.
  QCoro::Task<CommandOutcome> write(QList<OsCommand> commands, bool isOurs, Wanted wanted);

  // While the mark is held, who needs a password waits a moment for what may have to be written here, too.
  std::shared_ptr<void> markBusy() const { return m_questions->busy; }

  void allowAsking() { m_mayAsk = true; }
  bool mayAsk() const { return m_mayAsk; }
  // What is wanted from here on: the program's settings or the user's own. If he is being asked for a password for the
  // others, that ends.
  void setAim(bool isOurs);
  bool aimsAtOurs() const { return m_aimsAtOurs; }
  // The service that our settings are written to from here on.
  void setService(const ServiceIdentity &service) { m_service = service; }
  // The user is being asked for a password for a service that doesn't carry the traffic any more.
  QCoro::Task<bool> asksForFormerNetwork(Wanted wanted) const;
  // Nothing has to be written any more: if he is being asked for a password, that ends.
  void withdrawQuestion() { m_question.reset(); }

 private:
  QCoro::Task<CommandOutcome> runAsAdministrator(QList<OsCommand> commands, Wanted wanted);

  CommandRunner m_runner;
  std::chrono::milliseconds m_limit;
  QString m_eventName;
  std::shared_ptr<PasswordQuestions> m_questions;
  QString m_noteFile;
  std::unique_ptr<QObject> m_question;  // on the screen
  ServiceIdentity m_service;
  bool m_aimsAtOurs = false;
  bool m_mayAsk = true;
  bool m_toolAsks = false;
  bool m_isRefused = false;  // by the user, the last time
};

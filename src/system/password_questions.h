#pragma once

#include <QDeadlineTimer>

#include "command_runner.h"
#include "serial_task_queue.h"

// What several writers need an administrator's password for. All that comes at the same moment is one question, and who
// refuses it isn't asked for what came meanwhile. A change that fails doesn't hold up the others.
struct PasswordQuestions {
  struct Request {
    QStringList changes;
    QPointer<const QObject> owner;
    SharedResult<CommandOutcome> outcome = {};
  };
  QList<Request> waiting;
  bool isAsking = false;
  QDeadlineTimer earliest;  // what is withdrawn before isn't asked
  // Held also by each who may find out in a moment that he needs it.
  std::shared_ptr<void> busy = std::make_shared<int>();
  SerialTaskQueue queue;
};

// Makes the changes, each a text for a shell, with an administrator's rights, unless the owner goes before the user has
// answered.
QCoro::Task<CommandOutcome> runWithPassword(std::shared_ptr<PasswordQuestions> questions, CommandRunner runner,
                                            QStringList changes, const QObject *owner);

// The system's number for a change that the user didn't allow.
inline constexpr int accessDenied = 1003;

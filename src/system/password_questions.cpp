#include "password_questions.h"

#include <QCoroTimer>

#include "core_rights.h"

using namespace std::chrono_literals;

static QCoro::Task<> askForAll(std::shared_ptr<PasswordQuestions> questions, CommandRunner runner) {
  if (questions->waiting.isEmpty()) co_return;
  co_await QCoro::sleepFor(300ms);  // system proxy and DNS find out one after the other that they need it
  auto requests = questions->oneByOne ? QList{questions->waiting.takeFirst()} : std::exchange(questions->waiting, {});

  // One that is withdrawn takes the question from the screen, and the others are asked for anew.
  const QPointer<QObject> question = new QObject;
  QList<OsCommand> commands;
  for (const auto &request : requests) {
    if (!request.owner) continue;
    commands += request.commands;
    QObject::connect(request.owner, &QObject::destroyed, question, &QObject::deleteLater);
  }
  CommandOutcome outcome;
  questions->isAsking = !commands.isEmpty();
  if (questions->isAsking) outcome = co_await runner.runAll({asAdministrator(commands).ownedBy(question)});
  questions->isAsking = false;
  const bool isWithdrawn = !question;
  delete question;
  // Refused, or wrong: a tool that failed would have a positive number.
  const bool isRefused = !outcome.ok && outcome.result && outcome.result->standardError.contains("(-");
  if (isRefused) {
    outcome.systemError = accessDenied;
    requests += std::exchange(questions->waiting, {});
  }
  // He has allowed them all, and one that the system doesn't make mustn't cost him the others.
  const bool isInVain = !outcome.ok && outcome.result && !isRefused && !isWithdrawn && requests.size() > 1;
  for (const auto &request : requests) {
    if ((isInVain || (isWithdrawn && !outcome.ok)) && request.owner)
      questions->waiting.append(request);
    else
      request.outcome.succeed(outcome);
  }
  questions->oneByOne = (questions->oneByOne || isInVain) && !questions->waiting.isEmpty();
}

QCoro::Task<CommandOutcome> runWithPassword(std::shared_ptr<PasswordQuestions> questions, CommandRunner runner,
                                            QList<OsCommand> commands, const QObject *owner) {
  const PasswordQuestions::Request request{commands, owner};
  questions->waiting.append(request);
  while (!request.outcome.isReady()) co_await questions->queue.run([=] { return askForAll(questions, runner); });
  co_return co_await request.outcome.join();
}

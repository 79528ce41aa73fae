#include "password_questions.h"

#include <QCoroTimer>

#include "core_rights.h"

using namespace std::chrono_literals;

// Printed where one of its changes fails.
static QString failureOf(qsizetype request) { return QStringLiteral("request %1 failed").arg(request); }

static QCoro::Task<> askForAll(std::shared_ptr<PasswordQuestions> questions, CommandRunner runner) {
  if (questions->waiting.isEmpty()) co_return;
  const auto isWanted = [](const PasswordQuestions::Request &request) { return !request.owner.isNull(); };
  // System proxy and DNS find out one after the other that they need it, and the system's tools may be slow.
  const QDeadlineTimer patience(3s);
  const auto mayBecomeMore = [&] {
    return !patience.hasExpired() && questions->busy.use_count() - 1 > questions->waiting.size();
  };
  do {
    co_await QCoro::sleepFor(300ms);
  } while ((!questions->earliest.hasExpired() || mayBecomeMore()) && std::ranges::any_of(questions->waiting, isWanted));
  auto requests = std::exchange(questions->waiting, {});

  // One that is withdrawn takes the question from the screen, and the others are asked for anew.
  const QPointer<QObject> question = new QObject;
  QStringList script;
  for (qsizetype i = 0; i < requests.size(); ++i) {
    if (!requests[i].owner) continue;
    for (const QString &change : requests[i].changes) script += change + " || " + shellText({{"echo", failureOf(i)}});
    QObject::connect(requests[i].owner, &QObject::destroyed, question, &QObject::deleteLater);
  }
  CommandOutcome outcome;
  questions->isAsking = !script.isEmpty();
  const OsCommand command = asAdministrator(script.join("; "), qtTrId("administratorPrompt")).ownedBy(question);
  if (questions->isAsking) outcome = co_await runner.runAll({command});
  questions->isAsking = false;
  const bool isWithdrawn = !question && !outcome.ok;
  delete question;
  // Refused, or wrong: with the right one the script ends well, whatever becomes of the changes.
  if (outcome.result && !outcome.ok && !isWithdrawn) {
    outcome.systemError = accessDenied;
    requests += std::exchange(questions->waiting, {});
  }
  const QString output = outcome.result ? outcome.result->standardOutput : QString();
  for (qsizetype i = 0; i < requests.size(); ++i) {
    if (isWithdrawn && requests[i].owner) {
      questions->waiting.append(requests[i]);
      continue;
    }
    CommandOutcome own = outcome;
    own.ok = outcome.ok && requests[i].owner && !output.contains(failureOf(i));
    requests[i].outcome.succeed(own);
  }
}

// Its caller waits for the outcome alone: where that is withdrawn, this may go on asking for the others.
static QCoro::Task<> askFor(PasswordQuestions::Request request, std::shared_ptr<PasswordQuestions> questions,
                            CommandRunner runner) {
  while (!request.outcome.isReady()) co_await questions->queue.run([=] { return askForAll(questions, runner); });
}

QCoro::Task<CommandOutcome> runWithPassword(std::shared_ptr<PasswordQuestions> questions, CommandRunner runner,
                                            QStringList changes, const QObject *owner) {
  const PasswordQuestions::Request request{changes, owner};
  questions->waiting.append(request);
  detach(askFor(request, questions, runner));
  co_return co_await request.outcome.join();
}

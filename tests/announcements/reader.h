#pragma once

#include "../backend/backend_client.h"
#include "../backend/sandbox_session.h"
#include "message_catalog.h"

// Somebody who uses the program, and what it shows him.
struct Reader : BackendClient {
  explicit Reader(const SandboxBackend &sandbox,
                  std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
      : BackendClient(sandbox.deployment, disk) {
    QObject::connect(&dialogs, &Dialogs::requested, [this](ViewRequest *request) {
      ++shownCount;
      shown = request;
      QObject::connect(request, &ViewRequest::withdrawn, [this] { close(); });
    });
  }

  void signIn(const QString &email = "news@tarsil.test") {
    SignedInSession session = openSession(backend, email);
    session.subscription.email = email;
    app.publishSession(session);
  }
  void close(const QVariant &answer = {}) {
    if (shown) shown->answer(answer);
  }
  Clock clock() {
    return [this] { return std::chrono::system_clock::now() + later; };
  }

  std::chrono::minutes later{0};
  int shownCount = 0;
  QPointer<ViewRequest> shown;
};

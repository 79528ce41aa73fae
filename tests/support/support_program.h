#pragma once

#include "../backend/backend_client.h"
#include "../backend/sandbox_session.h"
#include "ticket_sync_api.h"

// Somebody who is signed in and looks at the window.
struct SupportProgram : BackendClient {
  explicit SupportProgram(const SandboxBackend &backend) : BackendClient(backend.deployment) {}

  void signIn(const QString &email = "classic@tarsil.test") {
    SignedInSession session = openSession(backend, email);
    session.subscription.email = email;
    app.publishSession(session);
  }
  TicketSyncApi::Session session() const { return state.sessionProvider.read(); }

  TicketSyncApi tickets{backend.api};
};

// How many requests the backend got for this.
inline qsizetype requestsFor(const SandboxBackend &backend, const QString &operation) {
  return std::ranges::count_if(backend.requests(), [path = "/api/v1/user/" + operation](const Json &request) {
    return jsonToText(request["path"]) == path;
  });
}

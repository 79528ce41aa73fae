/*
 * Joins the sandbox backend with the profile fixture, so that tests can sign in and count how
 * often nodes were fetched. The backend is the first base because its deployment has to exist
 * before the profile part is built from it.
 */
#pragma once

#include "../backend/sandbox_backend.h"
#include "../backend/sandbox_session.h"
#include "subscription_summary.h"
#include "test_profiles.h"

// The same with an account at the sandbox's backend.
class TestAccount : public SandboxBackend, public TestProfiles {
 public:
  TestAccount() : TestProfiles(SandboxBackend::deployment) {}

  void signIn(const QString &email) {
    SignedInSession session = openSession(backend, email);
    SubscriptionSummary summary(backend.api, backend.gateway);
    // The summary needs a session to be loaded with, so it gets a copy that has no subscription
    // yet. Only the completed session is published.
    session.subscription = resultOf(summary.load(std::make_shared<const SignedInSession>(session), {}));
    app.publishSession(session);
  }

  // What was asked to get nodes.
  qsizetype downloads() const {
    const QList<Json> all = requests();
    // Nodes come either by a redeemed ticket or from an address under /sub/, so both are added up.
    return gatewayRequests().filter("redeem_ticket").size() +
           std::count_if(all.begin(), all.end(),
                         [](const Json &one) { return jsonToText(one["path"]).startsWith("/sub/"); });
  }
};

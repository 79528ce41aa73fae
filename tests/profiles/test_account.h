#pragma once

#include "../backend/sandbox_backend.h"
#include "account_api.h"
#include "gateway_client.h"
#include "subscription_summary.h"
#include "test_profiles.h"

// The same with an account at the sandbox's backend.
class TestAccount : public SandboxBackend, public TestProfiles {
 public:
  TestAccount() : TestProfiles(SandboxBackend::deployment) {}

  // Through the gateway or, for who isn't admitted there, with the plain login.
  void signIn(const QString &email) {
    const QUrl host = resultOf(backend.api.candidates())[0];
    SignedInSession session{.endpoint = host.resolved(QUrl("/api/v1/passport/auth/login"))};
    if (const auto login = resultOf(backend.gateway.loginDevice(host, email, "tarsil-sandbox"))) {
      session.secure = true;
      session.token = login->token;
    } else {
      const auto form = withForm({.url = session.endpoint}, {{"email", email}, {"password", "tarsil-sandbox"}});
      const Json reply = resultOf(readJsonBody(resultOf(backend.api.send(form))));
      session.token = jsonToText(reply["data"]["token"]);
      session.authData = jsonToText(reply["data"]["auth_data"]);
    }
    SubscriptionSummary summary(backend.api, backend.gateway);
    session.subscription = resultOf(summary.load(std::make_shared<const SignedInSession>(session), {}));
    app.publishSession(session);
  }

  // What was asked to get nodes.
  qsizetype downloads() const {
    const QList<Json> all = requests();
    return gatewayRequests().filter("redeem_ticket").size() +
           std::count_if(all.begin(), all.end(),
                         [](const Json &one) { return jsonToText(one["path"]).startsWith("/sub/"); });
  }
};

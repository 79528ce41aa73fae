#pragma once

#include "../foundation/result_of.h"
#include "account_api.h"
#include "backend_controllers.h"
#include "gateway_client.h"

// Signs in at the sandbox's backend: through the gateway or, for who isn't admitted there, with the plain login.
inline SignedInSession openSession(BackendControllers &backend, const QString &email) {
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
  return session;
}

#pragma once

#include "../backend/backend_client.h"
#include "solva_checkout_controller.h"

// One start of the program in which somebody buys from the partner.
struct Customer : BackendClient {
  explicit Customer(const SandboxBackend &sandbox,
                    std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>(),
                    const QString &email = "lin@tarsil.test")
      : BackendClient(sandbox.deployment, std::move(disk)),
        api(backend.connected, sandbox.deployment.store),
        payTypes(sandbox.deployment.store.payTypes) {
    window.visibleProvider.set(true);
    window.focusedProvider.set(true);
    signIn(email);
  }
  void signIn(const QString &email) {
    SignedInSession session{.endpoint = QUrl("https://host"), .token = email, .authData = email};
    session.subscription.email = email;
    app.publishSession(session);
  }

  QList<SolvaStoredOrder> orders(int type = 9) {
    return resultOf(history.load(state.ruleAccountKeyProvider.read().value(), type));
  }
  SolvaProduct product(int type = 9) { return resultOf(api.fetchCatalogue(type))[0]; }

  // The order that was begun, or something new.
  void open() {
    const auto begun = orders();
    if (begun.isEmpty())
      open({.product = product()});
    else
      open({.order = begun[0]});
  }
  void open(SolvaCheckoutItem item) {
    checkout = std::make_unique<SolvaCheckoutController>(state, window, history, api, purchases, payTypes, item);
  }
  // Whatever leads on from here.
  void press() {
    checkout->setProperty("email", "gift@example.com");
    checkout->setProperty("address", "Lin Wei, 5 High Street, London");
    const QString stage = checkout->stage();
    if (stage == "edit")
      checkout->review();
    else if (stage == "review" || checkout->isUncertain())
      checkout->confirm();
    else
      checkout->refreshStatus();
  }
  void goTo(const QString &stage) { QTRY_VERIFY(checkout->stage() == stage || (press(), false)); }
  QString payable() const { return checkout->payment()["code"].toString(); }

  SolvaOrderHistoryStore history{secrets};
  SolvaStoreApi api;
  SolvaPurchases purchases{history, api};
  const OrderedMap<SolvaPaymentMethod, int> payTypes;
  std::unique_ptr<SolvaCheckoutController> checkout;
};

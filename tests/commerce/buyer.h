#pragma once

#include "../account/signed_in_program.h"
#include "checkout_controller.h"
#include "orders.h"

// One start of the program in which somebody buys a plan.
struct Buyer : Start {
  explicit Buyer(const SandboxBackend &sandbox,
                 std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>(),
                 const QString &email = "classic@tarsil.test")
      : Start(sandbox, std::move(disk)) {
    followPurchases();
    resultOf(session.login(email, password, stayIn));
  }

  void followPurchases() {
    window.visibleProvider.set(true);
    window.focusedProvider.set(true);
    purchases = std::make_unique<CheckoutPurchases>(state, intents, client, orders, changes,
                                                    [this] { return session.refreshSubscriptionForced(); });
  }
  // A checkout that is opened while one is open takes its place.
  void open(CheckoutItem item = {.planId = 2, .planName = "Pro", .period = "month_price"}) {
    close();
    checkout = std::make_unique<AppCheckoutController>(state, window, *purchases, item);
  }
  void close() {
    if (!checkout) return;
    checkout.reset();
    purchases->watch();
  }
  // The button at its end, as "review"; empty while it takes no press.
  QString offered() const {
    const QVariantMap action = checkout->action();
    const bool isPressable = action["enabled"].toBool() && !action["waits"].toBool();
    return isPressable ? action["name"].toString().remove("app-checkout-") : QString();
  }
  QList<XboardOrder> allOrders() { return resultOf(orders.fetchOrders(signedIn())); }  // newest first
  std::shared_ptr<const SignedInSession> signedIn() const { return state.sessionProvider.read(); }
  bool isUnfinished() const { return !preferences.keys().filter("checkout_intent").isEmpty(); }

  OrderRequests orders{backend.api};
  OrderChanges changes;
  CheckoutIntentStore intents{preferences};
  AppCheckoutClient client{backend.api};
  std::unique_ptr<CheckoutPurchases> purchases;
  std::unique_ptr<AppCheckoutController> checkout;
};

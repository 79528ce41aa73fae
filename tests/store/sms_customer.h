#pragma once

#include "../backend/backend_client.h"
#include "solva_sms_purchases.h"

// One start of the program in which somebody buys numbers from the partner.
struct SmsCustomer : BackendClient {
  explicit SmsCustomer(const SandboxBackend &sandbox,
                       std::shared_ptr<const ProgramHome> disk = std::make_shared<const ProgramHome>())
      : BackendClient(sandbox.deployment, std::move(disk)),
        api(backend.connected, sandbox.deployment.store),
        session(logIn(sandbox)) {}

  // What he wants: always the same, and each time a purchase of its own.
  SolvaSmsReceipt wish() const {
    const SolvaSmsCountryPrice country{.countryId = "2", .name = "United Kingdom", .cents = 150, .available = true};
    return newSolvaSmsReceipt({.applicationId = "1", .name = "Telegram"}, country, session.email, 4, "call me");
  }
  // He presses whatever leads on from here.
  QCoro::Task<> press() {
    const auto begun = co_await whileWanted(m_exists, receipts.load(owner));
    co_await purchases.confirm(owner, begun.isEmpty() ? wish() : begun[0], session);
  }

  SolvaSmsProgress review() { return resultOf(purchases.review(owner, wish())); }
  SolvaSmsProgress confirm(const SolvaSmsReceipt &receipt) {
    return resultOf(purchases.confirm(owner, receipt, session));
  }
  QList<SolvaSmsReceipt> kept() { return resultOf(receipts.load(owner)); }

  const QString owner = "the account";
  SolvaSmsReceiptStore receipts{secrets};
  SolvaCustomerSessionStore customers{secrets};
  SolvaSmsApi api;
  SolvaSmsPurchases purchases{receipts, api};
  const SolvaCustomerSession session;

 private:
  // With the code from the mail, unless he did so before.
  SolvaCustomerSession logIn(const SandboxBackend &sandbox) {
    if (const auto known = resultOf(customers.load(owner))) return *known;
    const QString challenge = resultOf(api.sendCode(" Lin@example.com")).challenge;
    const QString code = jsonToText(sandbox.memory()["storeChallenges"][challenge.toStdString()]["code"]);
    const SolvaCustomerSession session = resultOf(api.verifyCode("lin@example.com", challenge, code));
    resultOf(customers.save(owner, session));
    return session;
  }

  Existence m_exists;
};

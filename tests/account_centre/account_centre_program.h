#pragma once

#include "../account/signed_in_program.h"
#include "account_center_controller.h"
#include "app_state.h"
#include "login_ip_controller.h"
#include "message_catalog.h"

// Somebody who looks at the account centre. He answers every dialog in the same way.
struct AccountCentreProgram : Start {
  explicit AccountCentreProgram(const SandboxBackend &sandbox) : Start(sandbox) {
    QObject::connect(&dialogs, &Dialogs::requested, [this](ViewRequest *request) { request->answer(answer); });
  }
  void open(const QString &email) {
    resultOf(session.login(email, password, stayIn));
    state.currentPageLabelProvider.set(PageLabel::tools);
  }
  void comeBack() {
    state.currentPageLabelProvider.set(PageLabel::dashboard);
    state.currentPageLabelProvider.set(PageLabel::tools);
  }

  QVariant answer;
  AccountRequests requests{backend.api};
  LoginIpController logins{services, requests};
  AccountCenterController centre{services, requests, session, snapshots, logins};
};

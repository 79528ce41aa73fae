#pragma once

#include "busy_mark.h"
#include "login_page_controller.h"
#include "registration_requests.h"
#include "view_requests.h"

// For who can't log in yet: the pages above the login page on which he makes an account or sets a new password. Both
// lead back to a login form that is filled in.
class LoginHelpController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(ViewRequests *pages READ pages CONSTANT FINAL)
  Q_PROPERTY(bool openingRegistration READ openingRegistration NOTIFY changed FINAL)

 public:
  LoginHelpController(RegistrationRequests &requests, LoginPageController &login, ToastHost &toasts)
      : m_requests(requests), m_login(login), m_toasts(toasts) {}

  ViewRequests *pages() { return &m_pages; }
  bool openingRegistration() const { return m_opening; }

  Q_INVOKABLE void openRegistration();
  Q_INVOKABLE void openPasswordRecovery();

 signals:
  void changed();

 private:
  QCoro::Task<> loadAndRegister();
  void showRegistration(const RegistrationConfig &config);
  QCoro::Task<> submitRegistration(Wanted isOpen, RegistrationRequest request);
  QCoro::Task<> submitPasswordReset(Wanted isOpen, PasswordResetRequest request);
  QCoro::Task<> follow(Wanted isOpen, LoginPrefill login, const char *perhapsDone, QCoro::Task<> request);

  // Until it is left.
  QCoro::Task<> showPage(QString view, QString property, QObject *controller);
  void leavePage(const LoginPrefill &result, const QString &message);

  RegistrationRequests &m_requests;
  LoginPageController &m_login;
  ToastHost &m_toasts;
  ViewRequests m_pages;
  QPointer<ViewRequest> m_page;
  StillWanted m_visits;
  // What he can log in with now, or perhaps.
  std::optional<LoginPrefill> m_result;
  BusyMark m_opening{[this] { emit changed(); }};
  Existence m_exists;
};

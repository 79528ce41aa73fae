#pragma once

#include <QQmlEngine>

#include "account_requests.h"
#include "page_data.h"

class AuthSessionController;
class LoginIpController;
class SubscriptionSnapshotState;

// The account as its owner sees it: plan, wallet and password.
class AccountCenterController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool loaded READ loaded NOTIFY changed)  // else there is nothing to show yet
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(bool refreshing READ refreshing NOTIFY changed)  // since the user asked for it
  Q_PROPERTY(QString email READ email NOTIFY changed)
  Q_PROPERTY(QString plan READ plan NOTIFY changed)
  Q_PROPERTY(QString expiry READ expiry NOTIFY changed)  // empty without a plan
  Q_PROPERTY(QString balance READ balance NOTIFY changed)
  Q_PROPERTY(bool changingPassword READ changingPassword NOTIFY changed)

 public:
  AccountCenterController(const Services &services, AccountRequests &requests, AuthSessionController &session,
                          SubscriptionSnapshotState &snapshots, LoginIpController &logins);

  bool loaded() const { return m_profile.read().has_value(); }
  bool failed() const { return m_profile.hasFailed(); }
  bool refreshing() const { return m_refreshing; }
  QString email() const { return profile().email; }
  QString plan() const;
  QString expiry() const;
  QString balance() const { return QString::number(double(profile().balance) / 100, 'f', 2); }
  bool changingPassword() const { return m_changingPassword; }

  // All that the page shows.
  Q_INVOKABLE void refresh();
  Q_INVOKABLE void changePassword(const QString &oldPassword, const QString &newPassword);

 signals:
  void changed();
  void passwordChanged();
  void oldPasswordRefused();

 private:
  UserProfileSummary profile() const { return m_profile.read().value_or(UserProfileSummary()); }
  QCoro::Task<UserProfileSummary> load(Wanted wanted);
  QCoro::Task<> loadPlan(Wanted wanted);
  QCoro::Task<> reloadAll();
  QCoro::Task<> refreshAll();
  QCoro::Task<> refreshSubscription();
  QCoro::Task<> savePassword(QString oldPassword, QString newPassword);

  const Services m_services;
  AccountRequests &m_requests;
  AuthSessionController &m_session;
  SubscriptionSnapshotState &m_snapshots;
  LoginIpController &m_logins;
  BusyMark m_refreshing{[this] { emit changed(); }};
  BusyMark m_changingPassword{[this] { emit changed(); }};
  PageData<UserProfileSummary> m_profile;
  Existence m_exists;
};

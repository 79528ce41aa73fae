#pragma once

#include <QQmlEngine>
#include <QSet>

#include "account_requests.h"
#include "named_rows.h"
#include "page_data.h"

// From where the account was signed in, and which of these addresses may do so no more.
class LoginIpController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Each as `login` with: name, actionName, ip, isApp, isBlocked, isChanging, and the texts origin, lastLogin, logins,
  // reason and userAgent
  Q_PROPERTY(QAbstractItemModel *records READ records CONSTANT)
  Q_PROPERTY(int count READ count NOTIFY changed)
  Q_PROPERTY(bool loaded READ loaded NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(bool changing READ changing NOTIFY changed)
  // As the operator counts them
  Q_PROPERTY(QString ipCount READ ipCount NOTIFY changed)
  Q_PROPERTY(QString blockedCount READ blockedCount NOTIFY changed)
  Q_PROPERTY(QString loginCount READ loginCount NOTIFY changed)

 public:
  LoginIpController(const Services &services, AccountRequests &requests);

  QAbstractItemModel *records() { return &m_rows; }
  int count() const { return int(list().records.size()); }
  bool loaded() const { return m_list.read().has_value(); }
  bool loading() const { return m_list.isLoading(); }
  bool failed() const { return m_list.hasFailed(); }
  bool changing() const { return !m_changing.isEmpty(); }
  QString ipCount() const { return QString::number(list().summary.uniqueIpCount); }
  QString blockedCount() const { return QString::number(list().summary.blockedIpCount); }
  QString loginCount() const { return QString::number(list().summary.totalLoginCount); }

  QCoro::Task<> reload() { return m_list.reload(); }
  Q_INVOKABLE void refresh() { detach(reload()); }
  // Blocks an address, or lets it in again. Asks first.
  Q_INVOKABLE void change(int row);

 signals:
  void changed();

 private:
  LoginIpRecords list() const { return m_list.read().value_or(LoginIpRecords()); }
  QVariantMap describe(int row) const;
  void show();
  // Whether this computer was seen at the address lately, with the connection or without it.
  bool isOwn(const QString &ip) const;
  QCoro::Task<> block(QString ip);
  QCoro::Task<> unblock(QString ip);
  QCoro::Task<> follow(QString ip, QString action, QString success, QCoro::Task<> request);
  QCoro::Task<> settle(QString action, QString success, QCoro::Task<> request);

  const Services m_services;
  AccountRequests &m_requests;
  NamedRows m_rows{{{"login", [this](const QString &row) { return describe(row.toInt()); }}}};
  QSet<QString> m_changing;
  PageData<LoginIpRecords> m_list;
  Existence m_exists;
};

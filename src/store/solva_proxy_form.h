#pragma once

#include <QQmlEngine>

#include "named_rows.h"
#include "ordered.h"
#include "proxy_ip_catalog.h"

// What somebody wants of the partner's IP services, put together choice by choice. Nothing is offered that the store
// doesn't sell.
QString solvaPeriodText(const QString &unit, int length);  // "3 months"

class SolvaProxyForm : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  Q_PROPERTY(QAbstractItemModel *choices READ choices CONSTANT)    // label, options, value
  Q_PROPERTY(bool open READ isOpen NOTIFY changed)                 // the chosen service's own choices are there
  Q_PROPERTY(QString amountLabel READ amountLabel NOTIFY changed)  // empty if it isn't sold by number
  Q_PROPERTY(QString amount READ amount WRITE setAmount NOTIFY changed)
  Q_PROPERTY(QString amountError READ amountError NOTIFY changed)
  Q_PROPERTY(bool complete READ isComplete NOTIFY changed)

 public:
  SolvaProxyForm();

  bool isEmpty() const { return m_services.isEmpty(); }
  const SolvaProxySelection &selection() const { return m_selection; }
  const std::optional<Json> &request() const { return m_request; }  // once all is chosen
  OrderedMap<QString, QString> displayLabels() const;

  // What was chosen stays if it is still offered.
  void setServices(QList<SolvaProxyService> services);
  void setCatalog(ProxyIpCatalog catalog);

  QAbstractItemModel *choices() { return &m_rows; }
  bool isOpen() const { return m_catalog.has_value(); }
  QString amountLabel() const;
  QString amount() const { return m_selection.amount; }
  void setAmount(const QString &text);
  QString amountError() const;
  bool isComplete() const { return m_request.has_value(); }
  Q_INVOKABLE void choose(const QString &name, const QString &id);

 signals:
  void changed();
  void serviceChosen();  // or another plan: its own choices are to be fetched

 private:
  const SolvaProxyService *serviceWith(const QString &id) const;
  QList<SolvaProxyOption> optionsOf(const QString &name) const;
  // After a change of one value only what depends on it is offered anew.
  void settle(SolvaProxySelection next, QString SolvaProxySelection::*latest = nullptr);

  QList<SolvaProxyService> m_services;
  std::optional<ProxyIpCatalog> m_catalog;
  SolvaProxySelection m_selection;
  std::optional<Json> m_request;
  QHash<QString, QList<SolvaProxyOption>> m_options;        // by choice
  QHash<QString, std::shared_ptr<NamedRows>> m_optionRows;  // as they are shown
  NamedRows m_rows;
};

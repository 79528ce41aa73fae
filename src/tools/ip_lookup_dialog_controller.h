#pragma once

#include <QQmlEngine>

#include "busy_mark.h"
#include "deployment.h"

class Dialogs;
class HttpRequestService;

// Tells under which address the traffic leaves, and what is known of it.
class IpLookupDialogController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(QString address READ address NOTIFY changed)
  // What the service says, as far as it does: "--" stands for the rest.
  Q_PROPERTY(QString country READ country NOTIFY changed)
  Q_PROPERTY(QString region READ region NOTIFY changed)
  Q_PROPERTY(QString carrier READ carrier NOTIFY changed)
  Q_PROPERTY(QString organization READ organization NOTIFY changed)
  Q_PROPERTY(QString asn READ asn NOTIFY changed)
  Q_PROPERTY(QString timezone READ timezone NOTIFY changed)
  Q_PROPERTY(QString source READ source CONSTANT)

 public:
  // The first service is asked.
  IpLookupDialogController(HttpRequestService &http, const QList<Deployment::IpService> &services, Dialogs &dialogs);

  Q_INVOKABLE void open();
  Q_INVOKABLE void fetchPublicIpInfo();

  bool loading() const { return m_loading; }
  bool failed() const { return !m_loading && m_data.is_null(); }
  QString address() const { return text("ip"); }
  QString country() const { return text("country") + " · " + text("country_code"); }
  QString region() const { return text("region") + " · " + text("city"); }
  QString carrier() const { return text("connection", "isp"); }
  QString organization() const { return text("connection", "org"); }
  QString asn() const { return text("connection", "asn"); }
  QString timezone() const { return text("timezone", "id"); }
  QString source() const { return m_service.host(); }

 signals:
  void changed();

 private:
  QCoro::Task<> load();
  QCoro::Task<Json> ask() const;
  QString text(const char *key, const char *part = nullptr) const;

  HttpRequestService &m_http;
  const QUrl m_service;
  Dialogs &m_dialogs;
  Json m_data;
  BusyMark m_loading{[this] { emit changed(); }};
  StillWanted m_lookups;
};

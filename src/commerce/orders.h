#pragma once

#include <QObject>
#include <memory>

#include "record.h"
#include "waiting.h"

struct SignedInSession;
class XboardApiClient;

// A plan that was ordered.
struct XboardOrder {
  QString tradeNo;
  QString period;
  std::optional<qint64> totalAmount;  // cents; none if it isn't told
  qint64 status = 0;
  qint64 createdAt = 0;  // Unix seconds, as those below
  std::optional<QString> planName;
  std::optional<QString> paymentName;
  std::optional<qint64> paidAt;
  static PlainFields fields();
  bool operator==(const XboardOrder &) const;

  bool isPending() const { return status == 0; }
};

// Its requests at the account API. They throw XboardAuthException, or whatever kept the request from being sent.
class OrderRequests {
 public:
  using Session = std::shared_ptr<const SignedInSession>;

  explicit OrderRequests(XboardApiClient &api) : m_api(api) {}

  QCoro::Task<QList<XboardOrder>> fetchOrders(Session session, Wanted stillWanted = {});  // newest first
  QCoro::Task<XboardOrder> fetchOrderDetail(Session session, QString tradeNo);
  QCoro::Task<> cancelOrder(Session session, QString tradeNo);
  // An answer counts even if it is no longer wanted by then.
  QCoro::Task<qint64> checkOrderStatus(Session session, QString tradeNo, Wanted stillWanted = {});

 private:
  XboardApiClient &m_api;
};

// Tells the pages that an account's orders have changed.
class OrderChanges : public QObject {
  Q_OBJECT
 signals:
  // By the account's key for rules.
  void published(const QString &accountKey);
};

QString orderStatusLabel(qint64 status);
QString formatOrderAmount(qint64 cents);  // "¥1,234.56"
QString formatOrderTime(qint64 seconds);  // "2026/03/05 08:09"

// The orders in the answer to a list of them. Throws XboardAuthException if it has none.
QList<XboardOrder> parseOrderList(const Json &reply);

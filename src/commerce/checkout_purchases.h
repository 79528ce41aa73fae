#pragma once

#include <QTimer>

#include "checkout_client.h"
#include "checkout_intent.h"
#include "provider.h"

struct AppState;
class OrderChanges;
class OrderRequests;

// Where a purchase stands after a step.
struct CheckoutProgress {
  CheckoutOrderState order = CheckoutOrderState::open;
  std::optional<CheckoutIntent> intent;  // none if nothing is ordered
  CheckoutPayment payment = {};
  std::optional<CheckoutOffer> offer = {};  // the price that holds now
  bool isOther = false;                     // an unfinished purchase stands in the way, and goes on instead
  std::exception_ptr failure = {};
};

// Brings purchases to their end, whether or not somebody looks at them: what was sent may have taken effect, so its
// answer is written down, and what was paid is fetched. Each step waits for the one before it.
//
// A step belongs to the account with this key. It throws SupersededRequest, and sends nothing, once another is signed
// in; AppCheckoutException and failures of the disk stand in the progress.
class CheckoutPurchases : public QObject {
  Q_OBJECT
 public:
  using Refresh = std::function<QCoro::Task<bool>()>;

  CheckoutPurchases(AppState &state, CheckoutIntentStore &store, AppCheckoutClient &client, OrderRequests &orders,
                    OrderChanges &changes, Refresh refreshSubscription);

  // Changes nothing, so it needn't wait for the others, and throws its failure.
  QCoro::Task<CheckoutOffer> quote(QString account, CheckoutChoice choice, Wanted stillWanted);

  // The purchase that was left unfinished, as it stands now. Throws if it can't be read.
  QCoro::Task<CheckoutProgress> resume(QString account);
  // An intent that was sent before may have worked the first time.
  QCoro::Task<CheckoutProgress> confirm(QString account, CheckoutIntent intent, bool again);
  QCoro::Task<CheckoutProgress> pay(QString account, CheckoutIntent intent);
  QCoro::Task<CheckoutProgress> check(QString account, CheckoutIntent intent);
  // Goes on with the order that the backend named when it refused another one.
  QCoro::Task<CheckoutProgress> adopt(QString account, AppCheckoutException refusal);

  // For who may leave before a step ends: what was paid then is told as if nobody had looked.
  QCoro::Task<CheckoutProgress> tellIfUnseen(QCoro::Task<CheckoutProgress> step, Wanted isSeen);

  // The same for one that was paid before anybody looked.
  void tellOfPaid(const CheckoutQuote &purchase) { emit paid(purchase); }

  // Nobody looks any more, but what was ordered may still be paid.
  void watch();

 signals:
  // While nobody looked at that purchase.
  void paid(const CheckoutQuote &purchase);

 private:
  using Session = std::shared_ptr<const SignedInSession>;
  Session sessionOf(const QString &account) const;

  QCoro::Task<CheckoutProgress> resumeNow(QString account);
  QCoro::Task<CheckoutProgress> confirmNow(QString account, CheckoutIntent intent, bool again);
  QCoro::Task<CheckoutProgress> payNow(QString account, CheckoutIntent intent);
  QCoro::Task<CheckoutProgress> checkNow(QString account, CheckoutIntent intent);
  QCoro::Task<CheckoutProgress> adoptNow(QString account, AppCheckoutException refusal);
  QCoro::Task<CheckoutProgress> takeRefusal(QString account, CheckoutIntent intent, bool again,
                                            std::exception_ptr failure);
  QCoro::Task<CheckoutProgress> takeAnswer(QString account, CheckoutIntent intent, CheckoutPayment answer);
  CheckoutIntent latest(const QString &account, const CheckoutIntent &intent) const;
  QCoro::Task<CheckoutProgress> save(QString account, CheckoutIntent intent);
  QCoro::Task<std::optional<CheckoutIntent>> findOrder(Session session, CheckoutIntent intent);
  QCoro::Task<> look();
  QCoro::Task<bool> isActivating(QString account, QString tradeNo);
  // Looks some times, a second apart, whether it is activated.
  QCoro::Task<> fetchPlan(QString account, QString tradeNo, int looks);

  AppState &m_state;
  CheckoutIntentStore &m_store;
  AppCheckoutClient &m_client;
  OrderRequests &m_orders;
  OrderChanges &m_changes;
  const Refresh m_refreshSubscription;
  const Computed<QString> m_reachableAccount;
  SerialTaskQueue m_steps;
  QTimer m_watch{this};
  int m_looksLeft = 0;
  QString m_unfetchedOrder;  // by which the plan was paid that isn't here yet
  Existence m_exists;
};

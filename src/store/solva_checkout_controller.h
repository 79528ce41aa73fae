#pragma once

#include <QQmlEngine>

#include "doing_mark.h"
#include "payment_reconnect_watcher.h"
#include "retry_timer.h"
#include "solva_purchases.h"
#include "solva_store_api.h"

enum class SolvaCheckoutStage { edit, review, payment };
enum class SolvaCheckoutError { none, catalog, catalogChanged, stock, storage, status, create };

// What the checkout is opened for: something to buy, or an order to go on with.
struct SolvaCheckoutItem {
  std::optional<SolvaProduct> product = {};
  std::optional<SolvaStoredOrder> order = {};
};

// The partner's checkout: the user says where the goods go, sees all once more, pays, and sees them sent. What he
// ordered goes on in SolvaPurchases without him.
class SolvaCheckoutController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  Q_PROPERTY(QString stage READ stage NOTIFY changed)  // "edit", "review", "payment"
  Q_PROPERTY(QString error READ error NOTIFY changed)
  Q_PROPERTY(QString notice READ notice NOTIFY changed)
  Q_PROPERTY(bool current READ isCurrent NOTIFY changed)  // still the account for which it was opened
  Q_PROPERTY(bool loading READ isLoading NOTIFY changed)
  Q_PROPERTY(bool loaded READ isLoaded NOTIFY changed)
  Q_PROPERTY(bool free READ isFree NOTIFY changed)     // for what the user wants
  Q_PROPERTY(QString doing READ doing NOTIFY changed)  // "load", "review", "confirm", "status", "poll", "save"

  // What he fills in.
  Q_PROPERTY(QString email MEMBER m_email NOTIFY changed)
  Q_PROPERTY(QString emailError READ emailError NOTIFY changed)
  Q_PROPERTY(QString quantity MEMBER m_quantity NOTIFY changed)
  Q_PROPERTY(QString quantityError READ quantityError NOTIFY changed)
  Q_PROPERTY(QString address MEMBER m_address NOTIFY changed)
  Q_PROPERTY(QString addressError READ addressError NOTIFY changed)
  Q_PROPERTY(QString remark MEMBER m_remark NOTIFY changed)
  Q_PROPERTY(QVariantList methods READ methods CONSTANT)  // value, text, name
  Q_PROPERTY(int method MEMBER m_method NOTIFY changed)

  // What is bought: title, name, price, words, hint, stock, isSingle, isSent
  Q_PROPERTY(QVariantMap product READ product NOTIFY changed)
  Q_PROPERTY(QString total READ total NOTIFY changed)
  // What was ordered: title, name, rows (label, value, isTotal), state
  Q_PROPERTY(QVariantMap order READ order NOTIFY changed)
  // How it is paid: label, amount, code, note
  Q_PROPERTY(QVariantMap payment READ payment NOTIFY changed)
  Q_PROPERTY(bool editable READ isEditable NOTIFY changed)
  Q_PROPERTY(bool uncertain READ isUncertain NOTIFY changed)  // the same order may be sent again
  Q_PROPERTY(bool unsaved READ isUnsaved NOTIFY changed)

 public:
  SolvaCheckoutController(const AppState &state, const WindowActivity &window, SolvaOrderHistoryStore &history,
                          SolvaStoreApi &api, SolvaPurchases &purchases,
                          const OrderedMap<SolvaPaymentMethod, int> &payTypes, SolvaCheckoutItem item);

  // For who left it before he ordered the same: he finds what he had typed. False if that isn't so.
  bool reopen(const SolvaCheckoutItem &item);

  QString stage() const;
  QString error() const;
  QString notice() const;
  bool isCurrent() const { return m_watcher.sameAccountProvider.read(); }
  bool isLoading() const { return m_busy.doing() == "load"; }
  bool isLoaded() const { return m_isLoaded; }
  bool isFree() const { return m_watcher.mayActProvider.read() && (!m_busy || m_busy.doing() == "poll"); }
  QString doing() const { return m_busy.doing(); }
  QString emailError() const;
  QString quantityError() const;
  QString addressError() const;
  QVariantList methods() const;
  QVariantMap product() const;
  QString total() const;
  QVariantMap order() const;
  QVariantMap payment() const;
  bool isEditable() const { return m_product && !m_busy; }
  bool isUncertain() const { return m_order && m_order->state() == SolvaOrderState::uncertain; }
  bool isUnsaved() const { return m_isUnsaved; }

  Q_INVOKABLE void load();
  Q_INVOKABLE void review();
  Q_INVOKABLE void edit();
  Q_INVOKABLE void confirm();  // also sends an uncertain order again
  Q_INVOKABLE void refreshStatus();
  Q_INVOKABLE void save();

 signals:
  void changed();

 private:
  void follow();
  void goOn();
  void tell(SolvaCheckoutError error, const std::exception_ptr &failure = {});
  QCoro::Task<> loadOrder();
  QCoro::Task<> prepareOrder();
  QCoro::Task<> checkStatus(bool isAsked);
  // A step of the order. If the user was away meanwhile, it ends here, and the store is asked anew.
  QCoro::Task<SolvaProgress> run(QString doing, QCoro::Task<SolvaProgress> step);
  QCoro::Task<> runConfirm();
  QCoro::Task<> runSave();
  void pollLater();
  template <class T>
  QCoro::Task<Outcome<T>> during(QString doing, QCoro::Task<T> task);

  bool isSimCard() const { return m_type == solvaSimCard; }
  int chosenQuantity() const { return m_type == solvaMembership ? 1 : m_quantity.toInt(); }
  SolvaCheckoutIntent newIntent() const;
  QString methodLabel(int code) const;
  QString deliveryHint() const;
  QString paymentNote() const;

  SolvaOrderHistoryStore &m_history;
  SolvaStoreApi &m_api;
  SolvaPurchases &m_purchases;
  const OrderedMap<SolvaPaymentMethod, int> m_payTypes;
  PaymentReconnectWatcher m_watcher;
  const int m_type;

  std::optional<SolvaProduct> m_product;
  std::optional<SolvaStoredOrder> m_order;
  SolvaCheckoutError m_error = SolvaCheckoutError::none;
  std::exception_ptr m_failure;  // the cause, of `storage` and `status` always
  bool m_isLoaded = false;
  bool m_isRestored = false;
  bool m_isConfirmed = false;  // the code belongs to an order that was open a moment ago
  bool m_isUnsaved = false;

  QString m_email;
  QString m_quantity = "1";
  QString m_address;
  QString m_remark;
  int m_method = 0;

  RetryTimer m_poll{std::chrono::seconds(5), [this] { detach(checkStatus(false)); }};
  DoingMark m_busy{[this] { emit changed(); }};
  StillWanted m_visits;  // of the user, who may look elsewhere in between
  Wanted m_visit = m_visits.begin();
  Existence m_exists;
};

#pragma once

#include "checkout_intent.h"

enum class CheckoutStage { edit, review, payment, success };

// All that the checkout shows follows from this.
struct CheckoutView {
  CheckoutStage stage = CheckoutStage::edit;
  std::optional<CheckoutQuote> quote;
  std::optional<CheckoutIntent> intent;
  QString payload;  // to pay with

  bool isSameAccount = true;
  bool mayAct = false;
  bool isRestored = false;  // it's known whether a purchase was left unfinished
  bool isRestoreFailed = false;
  bool isBusy = false;  // what moves money is under way
  bool isQuoting = false;
  bool isChecking = false;
  bool isQuoteOver = false;
  bool isCouponOpen = false;       // typed, but not applied
  bool mayRequestPayment = false;  // the backend says that none was asked for

  bool isFree() const { return mayAct && isRestored && !isBusy; }
  bool isQuoteUsable() const;
};

// The button at its end.
struct CheckoutAction {
  enum class Does { nothing, close, status, wait, restore, refreshQuote, review, confirm };
  Does does = Does::nothing;
  QString text = {};
  bool enabled = true;
  bool operator==(const CheckoutAction &) const = default;
};
CheckoutAction checkoutAction(const CheckoutView &view);

// "¥123.45", "JPY 123.45"
QString formatCheckoutAmount(qint64 cents, const QString &currency);
QString checkoutPeriodLabel(const QString &period);

// How the sum comes about.
struct CheckoutRow {
  QString label;
  QString value;       // empty for a remark
  bool ruled = false;  // parted from the rows above
  bool strong = false;
  bool total = false;
  static PlainFields fields();
  bool operator==(const CheckoutRow &) const;
};
QList<CheckoutRow> checkoutBreakdown(const CheckoutQuote &quote, bool isPaid = false);

// What the user has to know before he confirms; empty if nothing.
QString checkoutHint(const CheckoutView &view);

// Why a step failed, in the user's language.
QString checkoutFailureText(const std::exception_ptr &failure, const std::optional<CheckoutIntent> &intent);

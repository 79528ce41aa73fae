#pragma once

#include "owner_document.h"
#include "solva_sms_product.h"

inline constexpr int longestSolvaSmsRemark = 500;

// The purchase of a number, as it is kept on this computer from before the store hears of it. With the same requestId
// the store reserves no second number.
struct SolvaSmsReceipt {
  QString requestId;    // 32 hexadecimal digits in groups of 8, 4, 4, 4 and 12
  QDateTime createdAt;  // when it was sent first; until then, when it was reviewed
  QString email;        // the customer's, as normalizeMerchantEmail gives it
  QString applicationId;
  QString applicationName;
  QString countryId;
  QString countryName;
  int method = 0;    // the code of the way to pay
  qint64 cents = 0;  // the catalogue's price, then the store's own
  QString remark;
  QString orderNo;            // empty until the store names one
  QString supportOrderNo;     // by which the partner's support knows a failed one; may be empty
  bool attempted = false;     // the store may know of it
  bool retryBlocked = false;  // the store forbade to ask again
  bool terminal = false;      // there is no order, or it was closed: nothing more can come of it
  bool paid = false;

  static PlainFields fields();
  bool operator==(const SolvaSmsReceipt &) const;

  // The same number would do for both.
  bool sameTarget(const SolvaSmsReceipt &other) const;
  // It may be sent and paid.
  bool isRecoverable() const { return !terminal && !paid && !retryBlocked && !isExpired(); }
  // Nobody may reserve another number for the same target.
  bool isUnconfirmed() const { return attempted && !terminal && !paid; }
  // The store keeps a number for half an hour. A wish that it hasn't heard of grows no older.
  bool isExpired() const;
};

// What is chosen, not yet written down. Throws FormatError for a choice that can't be bought.
SolvaSmsReceipt newSolvaSmsReceipt(const SolvaSmsApplication &application, const SolvaSmsCountryPrice &country,
                                   const QString &email, int method, const QString &remark);

// Throws FormatError for one that contradicts itself.
void checkSolvaSmsReceipt(const SolvaSmsReceipt &receipt);
bool isSmsOrderNumber(const QString &text);
// Another purchase that stands in the way of this one, if there is any.
const SolvaSmsReceipt *findUnconfirmedSolvaSms(const QList<SolvaSmsReceipt> &stored, const SolvaSmsReceipt &next);

// All numbers that were bought on this computer. What is known of a receipt is never lost, and none is added beside an
// unconfirmed one for the same target: that throws the stored one as a Conflict.
class SolvaSmsReceiptStore : public OwnerDocument<SolvaSmsReceipt> {
 public:
  using Conflict = OwnerDocumentConflict<SolvaSmsReceipt>;

  explicit SolvaSmsReceiptStore(LocalSecretStore &secrets);
};

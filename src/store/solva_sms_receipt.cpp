#include "solva_sms_receipt.h"

#include <QRegularExpression>
#include <QUuid>

#include "crypto.h"
#include "solva_fields.h"

using namespace std::chrono_literals;

PlainFields SolvaSmsReceipt::fields() {
  using Receipt = SolvaSmsReceipt;
  static const auto list = plainFields(
      Field{"requestId", &Receipt::requestId}.required(), Field{"createdAt", &Receipt::createdAt}.required(),
      Field{"email", &Receipt::email}.required().secret(), Field{"applicationId", &Receipt::applicationId}.required(),
      Field{"applicationName", &Receipt::applicationName}.required(),
      Field{"countryId", &Receipt::countryId}.required(), Field{"countryName", &Receipt::countryName}.required(),
      Field{"method", &Receipt::method}.required(), Field{"cents", &Receipt::cents}.required(),
      Field{"remark", &Receipt::remark}.required().secret(), Field{"orderNo", &Receipt::orderNo}.required(),
      Field{"supportOrderNo", &Receipt::supportOrderNo}.required(), Field{"attempted", &Receipt::attempted}.required(),
      Field{"retryBlocked", &Receipt::retryBlocked}.required(), Field{"terminal", &Receipt::terminal}.required(),
      Field{"paid", &Receipt::paid}.required());
  return list;
}
bool SolvaSmsReceipt::operator==(const SolvaSmsReceipt &) const = default;

bool SolvaSmsReceipt::sameTarget(const SolvaSmsReceipt &other) const {
  return email == other.email && applicationId == other.applicationId && countryId == other.countryId;
}

bool SolvaSmsReceipt::isExpired() const {
  return attempted && createdAt.msecsTo(QDateTime::currentDateTimeUtc()) >= 30min / 1ms;
}

bool isSmsOrderNumber(const QString &text) {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("SMS[A-Za-z0-9_-]{8,100}"));
  return form.match(text).hasMatch();
}

SolvaSmsReceipt newSolvaSmsReceipt(const SolvaSmsApplication &application, const SolvaSmsCountryPrice &country,
                                   const QString &email, int method, const QString &remark) {
  const SolvaSmsReceipt receipt{.requestId = QUuid::fromRfc4122(randomBytes(16)).toString(QUuid::WithoutBraces),
                                .createdAt = QDateTime::currentDateTimeUtc(),
                                .email = normalizeMerchantEmail(email),
                                .applicationId = application.applicationId,
                                .applicationName = application.name,
                                .countryId = country.countryId,
                                .countryName = country.name,
                                .method = method,
                                .cents = country.cents,
                                .remark = remark.trimmed()};
  requireSolva(country.available, "Invalid SMS selection");
  checkSolvaSmsReceipt(receipt);
  return receipt;
}

void checkSolvaSmsReceipt(const SolvaSmsReceipt &receipt) {
  static const QRegularExpression idForm(QRegularExpression::anchoredPattern("[a-f0-9-]{36}"));
  requireSolva(normalizeMerchantEmail(receipt.email) == receipt.email, "Invalid merchant email");
  requireSolva(idForm.match(receipt.requestId).hasMatch() && receipt.createdAt.isValid() &&
                   (receipt.method == 4 || receipt.method == 5) && receipt.cents > 0 &&
                   !receipt.applicationId.isEmpty() && !receipt.countryId.isEmpty() &&
                   receipt.remark.size() <= longestSolvaSmsRemark &&
                   (receipt.orderNo.isEmpty() || isSmsOrderNumber(receipt.orderNo)),
               "Invalid SMS receipt");
}

// Whether the next one knows all that the stored one does.
static bool continues(const SolvaSmsReceipt &next, const SolvaSmsReceipt &stored) {
  return next.sameTarget(stored) && next.method == stored.method && next.remark == stored.remark &&
         (next.orderNo == stored.orderNo || stored.orderNo.isEmpty()) && next.attempted >= stored.attempted &&
         next.retryBlocked >= stored.retryBlocked && next.terminal >= stored.terminal && next.paid >= stored.paid;
}

static QString idOf(const SolvaSmsReceipt &receipt) { return receipt.requestId; }

const SolvaSmsReceipt *findUnconfirmedSolvaSms(const QList<SolvaSmsReceipt> &stored, const SolvaSmsReceipt &next) {
  const auto found = std::ranges::find_if(stored, [&](const SolvaSmsReceipt &receipt) {
    return receipt.requestId != next.requestId && receipt.isUnconfirmed() && receipt.sameTarget(next);
  });
  return found == stored.end() ? nullptr : &*found;
}

static const SolvaSmsReceipt *rivalOf(const QList<SolvaSmsReceipt> &stored, const SolvaSmsReceipt &next) {
  const auto former = std::ranges::find(stored, idOf(next), idOf);
  if (former == stored.end()) return findUnconfirmedSolvaSms(stored, next);
  return continues(next, *former) ? nullptr : &*former;
}

SolvaSmsReceiptStore::SolvaSmsReceiptStore(LocalSecretStore &secrets)
    : OwnerDocument(secrets, "tarsil_solva_sms_v1",
                    {.idOf = &idOf,
                     .madeAt = [](const SolvaSmsReceipt &receipt) { return receipt.createdAt; },
                     .check = &checkSolvaSmsReceipt,
                     .rivalOf = &rivalOf,
                     .isOver = [](const SolvaSmsReceipt &receipt) { return receipt.paid || receipt.terminal; }},
                    OwnerDocumentForm::bare) {}

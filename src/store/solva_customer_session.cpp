#include "solva_customer_session.h"

#include <QRegularExpression>

#include "account_keys.h"
#include "local_secret_store.h"
#include "solva_fields.h"

PlainFields SolvaCustomerSession::fields() {
  using Session = SolvaCustomerSession;
  static const auto list = plainFields(Field{"email", &Session::email}.required().secret(),
                                       Field{"token", &Session::token}.required().secret(),
                                       Field{"expiresAt", &Session::expiresAt}.required());
  return list;
}
bool SolvaCustomerSession::operator==(const SolvaCustomerSession &) const = default;

void checkSolvaCustomerSession(const SolvaCustomerSession &session) {
  static const QRegularExpression tokenForm(QRegularExpression::anchoredPattern("[a-f0-9]{64}"));
  requireSolva(tokenForm.match(session.token).hasMatch() && normalizeMerchantEmail(session.email) == session.email,
               "Invalid merchant session");
}

static QString placeOf(const QString &owner) {
  requireSolva(!owner.isEmpty(), "Missing owner");
  return "tarsil_solva_customer_v1_" + sha256Hex(owner);
}

QCoro::Task<std::optional<SolvaCustomerSession>> SolvaCustomerSessionStore::load(QString owner) {
  LocalSecretStore &secrets = m_secrets;
  const auto text = co_await secrets.read(placeOf(owner));
  if (!text) co_return std::nullopt;
  const auto session = fromJson<SolvaCustomerSession>(parseJson(text->toUtf8()));
  checkSolvaCustomerSession(session);
  if (session.isValid()) co_return SolvaCustomerSession(session);
  co_await secrets.remove(placeOf(owner));
  co_return std::nullopt;
}

QCoro::Task<> SolvaCustomerSessionStore::save(QString owner, SolvaCustomerSession session) {
  checkSolvaCustomerSession(session);
  requireSolva(session.isValid(), "Expired merchant session");
  co_await m_secrets.write(placeOf(owner), QString::fromUtf8(dumpJson(session)));
}

QCoro::Task<> SolvaCustomerSessionStore::clear(QString owner) { co_await m_secrets.remove(placeOf(owner)); }

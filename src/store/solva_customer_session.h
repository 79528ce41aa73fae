#pragma once

#include "record.h"

class LocalSecretStore;

// The partner's own login, by e-mail: the numbers and refunds of a customer belong to it, not to the account here.
struct SolvaCustomerSession {
  QString email;  // as normalizeMerchantEmail gives it
  QString token;  // 64 hexadecimal digits
  QDateTime expiresAt;

  static PlainFields fields();
  bool operator==(const SolvaCustomerSession &) const;

  bool isValid() const { return expiresAt > QDateTime::currentDateTimeUtc(); }
};

// Throws FormatError.
void checkSolvaCustomerSession(const SolvaCustomerSession &session);

// Keeps the login of each owner, sealed.
class SolvaCustomerSessionStore {
 public:
  explicit SolvaCustomerSessionStore(LocalSecretStore &secrets) : m_secrets(secrets) {}

  // None if there is none or it has expired. Throws for one that can't be read; it stays as it is.
  QCoro::Task<std::optional<SolvaCustomerSession>> load(QString owner);
  QCoro::Task<> save(QString owner, SolvaCustomerSession session);
  QCoro::Task<> clear(QString owner);

 private:
  LocalSecretStore &m_secrets;
};

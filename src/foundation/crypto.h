#pragma once

#include <QByteArray>
#include <memory>
#include <stdexcept>

QByteArray randomBytes(qsizetype count);  // from the system's secure source

// Bytes that are wiped from memory when the last who holds them is done: keys, and what was or will be encrypted.
class SecretBytes {
 public:
  SecretBytes() : SecretBytes(QByteArray()) {}
  explicit SecretBytes(QByteArray bytes);

  operator QByteArray() const { return *m_bytes; }
  qsizetype size() const { return m_bytes->size(); }

 private:
  std::shared_ptr<const QByteArray> m_bytes;
};

// Text that was encrypted with AES-256-GCM, and what opening it takes besides the key.
struct SealedBox {
  QByteArray nonce;
  QByteArray cipherText;
  QByteArray tag;
};
inline constexpr int nonceSize = 12;
inline constexpr int tagSize = 16;

// The key, the text or the associated data isn't that with which the box was sealed.
class DecryptionFailure : public std::runtime_error {
 public:
  DecryptionFailure() : std::runtime_error("the encrypted data can't be opened") {}
};

// The key has 32 bytes. Nobody can open the box with other associated data than it was sealed with.
SealedBox sealBox(const QByteArray &key, const QByteArray &text, const QByteArray &associatedData);
QByteArray openBox(const QByteArray &key, const SealedBox &box, const QByteArray &associatedData);

// Ed25519. A private key is any 32 random bytes.
QByteArray publicSigningKey(const QByteArray &privateKey);
QByteArray signText(const QByteArray &privateKey, const QByteArray &text);
bool isSignatureValid(const QByteArray &publicKey, const QByteArray &text, const QByteArray &signature);

// X25519. Two who each have their own private key, any 32 random bytes, and the other's public one share a secret.
QByteArray publicAgreementKey(const QByteArray &privateKey);
SecretBytes agreeOnSecret(const QByteArray &privateKey, const QByteArray &publicKey);

// A key of 32 bytes by HKDF with SHA-256.
SecretBytes deriveKey(const QByteArray &secret, const QByteArray &salt, const QByteArray &info);

// Reads both alphabets, with padding or without. Throws FormatError for anything else.
QByteArray fromBase64(QByteArray text);

// The same in one form alone, for texts that are signed or compared: reading takes exactly what writing gives.
QByteArray base64UrlNoPad(const QByteArray &bytes);
QByteArray decodeBase64UrlStrict(QByteArrayView text);

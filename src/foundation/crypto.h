#pragma once

#include <QByteArray>
#include <stdexcept>

QByteArray randomBytes(qsizetype count);  // from the system's secure source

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

// Whether the text was signed with the Ed25519 key to which this public one belongs.
bool isSignatureValid(const QByteArray &publicKey, const QByteArray &text, const QByteArray &signature);

// Reads both alphabets, with padding or without. Throws FormatError for anything else.
QByteArray fromBase64(QByteArray text);

/*
 * Encrypts, signs, agrees on secrets and derives keys through OpenSSL, and reads and writes
 * base64. Sealing and opening a box share the same preparation and the same pass over the data;
 * they differ in the tag, which is fetched after the final step when sealing but handed over
 * before it when opening. Contexts and keys sit in unique pointers, so they are freed when an
 * exception leaves a function too. Failed library calls mostly become a runtime_error, unusable
 * private keys an invalid_argument.
 */
#include "crypto.h"

#include <openssl/core_names.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/kdf.h>
#include <openssl/rand.h>

#include "json.h"

namespace {

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;

// OpenSSL reports some failures as 0 and others as negative numbers, so anything but 1 counts as
// one.
void expectDone(int result) {
  if (result != 1) throw std::runtime_error("the encryption library failed");
}

const uchar *bytes(const QByteArray &data) { return reinterpret_cast<const uchar *>(data.constData()); }
// Calling data() detaches an array that is shared, so writing here leaves other copies unchanged.
uchar *bytes(QByteArray &data) { return reinterpret_cast<uchar *>(data.data()); }

// Ready to encrypt or decrypt, with the associated data taken in.
Cipher beginCipher(bool encrypt, const QByteArray &key, const QByteArray &nonce, const QByteArray &associatedData) {
  // The library gets bare pointers and reads 32 and 12 bytes from them, so a shorter array would
  // be read past its end.
  if (key.size() != 32 || nonce.size() != nonceSize)
    throw std::invalid_argument("AES-256-GCM: wrong size of key or nonce");
  Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int size = 0;
  expectDone(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(nonce), encrypt));
  // A null output marks these bytes as associated data, which the tag covers but which aren't
  // encrypted. They must go in before the text.
  expectDone(EVP_CipherUpdate(cipher.get(), nullptr, &size, bytes(associatedData), int(associatedData.size())));
  return cipher;
}

QByteArray run(const Cipher &cipher, const QByteArray &input) {
  // GCM works like a stream cipher without padding: 5 bytes in give 5 bytes out, in both
  // directions.
  QByteArray output(input.size(), Qt::Uninitialized);
  int size = 0;
  expectDone(EVP_CipherUpdate(cipher.get(), bytes(output), &size, bytes(input), int(input.size())));
  return output;
}

Key privateKeyOf(int type, const QByteArray &key) {
  // The raw key carries no type or length of its own; the library returns null if the size doesn't
  // fit the type.
  Key result(EVP_PKEY_new_raw_private_key(type, nullptr, bytes(key), key.size()), &EVP_PKEY_free);
  if (!result) throw std::invalid_argument("this is no private key");
  return result;
}

// Null if it is none.
Key publicKeyOf(int type, const QByteArray &key) {
  return {EVP_PKEY_new_raw_public_key(type, nullptr, bytes(key), key.size()), &EVP_PKEY_free};
}

QByteArray publicPart(const Key &privateKey) {
  // Public keys of Ed25519 and X25519 both have 32 bytes.
  QByteArray key(32, Qt::Uninitialized);
  size_t size = key.size();
  expectDone(EVP_PKEY_get_raw_public_key(privateKey.get(), bytes(key), &size));
  return key;
}

}  // namespace

// Copies of the object share one array, and the deleter runs when the last of them goes. A plain
// memset just before the delete could be optimised away; OPENSSL_cleanse isn't.
SecretBytes::SecretBytes(QByteArray bytes)
    : m_bytes(new QByteArray(std::move(bytes)), [](QByteArray *secret) {
        OPENSSL_cleanse(secret->data(), secret->size());
        delete secret;
      }) {}

QByteArray randomBytes(qsizetype count) {
  QByteArray random(count, Qt::Uninitialized);
  expectDone(RAND_bytes(bytes(random), int(count)));
  return random;
}

SealedBox sealBox(const QByteArray &key, const QByteArray &text, const QByteArray &associatedData) {
  // Each box gets a new nonce, because GCM loses its protection if one nonce is used twice with
  // the same key.
  SealedBox box{.nonce = randomBytes(nonceSize), .cipherText = {}, .tag = QByteArray(tagSize, Qt::Uninitialized)};
  const Cipher cipher = beginCipher(true, key, box.nonce, associatedData);
  box.cipherText = run(cipher, text);
  int size = 0;
  // In GCM the final step yields no more text, hence the null output, but it completes the tag,
  // which can't be read earlier.
  expectDone(EVP_CipherFinal_ex(cipher.get(), nullptr, &size));
  expectDone(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, bytes(box.tag)));
  return box;
}

QByteArray openBox(const QByteArray &key, const SealedBox &box, const QByteArray &associatedData) {
  // A shorter tag would be easier to forge.
  if (box.tag.size() != tagSize || box.nonce.size() != nonceSize) throw DecryptionFailure();
  const Cipher cipher = beginCipher(false, key, box.nonce, associatedData);
  // This text is still unverified and must not leave the function before the final step has
  // accepted the tag.
  const QByteArray text = run(cipher, box.cipherText);
  // The library wants a pointer to writable bytes, and the box is const.
  QByteArray tag = box.tag;
  int size = 0;
  expectDone(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, bytes(tag)));
  // A mismatch is an ordinary outcome, such as with a wrong key, so it gets its own exception
  // instead of going through expectDone.
  if (EVP_CipherFinal_ex(cipher.get(), nullptr, &size) != 1) throw DecryptionFailure();
  return text;
}

QByteArray publicSigningKey(const QByteArray &privateKey) {
  return publicPart(privateKeyOf(EVP_PKEY_ED25519, privateKey));
}

QByteArray signText(const QByteArray &privateKey, const QByteArray &text) {
  const Key key = privateKeyOf(EVP_PKEY_ED25519, privateKey);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> signer(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  QByteArray signature(64, Qt::Uninitialized);
  size_t size = signature.size();
  // Ed25519 does its own hashing, so no digest is named, and the text has to be passed in one
  // call.
  expectDone(EVP_DigestSignInit(signer.get(), nullptr, nullptr, nullptr, key.get()));
  expectDone(EVP_DigestSign(signer.get(), bytes(signature), &size, bytes(text), text.size()));
  return signature;
}

bool isSignatureValid(const QByteArray &publicKey, const QByteArray &text, const QByteArray &signature) {
  const Key key = publicKeyOf(EVP_PKEY_ED25519, publicKey);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  // A malformed public key gives a null key and so false, not an exception. Comparing with 1 keeps
  // negative error codes from counting as valid.
  return key && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(check.get(), bytes(signature), signature.size(), bytes(text), text.size()) == 1;
}

QByteArray publicAgreementKey(const QByteArray &privateKey) {
  return publicPart(privateKeyOf(EVP_PKEY_X25519, privateKey));
}

SecretBytes agreeOnSecret(const QByteArray &privateKey, const QByteArray &publicKey) {
  const Key ours = privateKeyOf(EVP_PKEY_X25519, privateKey), theirs = publicKeyOf(EVP_PKEY_X25519, publicKey);
  if (!theirs) throw std::invalid_argument("this is no public key");
  const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> agreement(EVP_PKEY_CTX_new(ours.get(), nullptr),
                                                                              &EVP_PKEY_CTX_free);
  QByteArray secret(32, Qt::Uninitialized);
  size_t size = secret.size();
  expectDone(EVP_PKEY_derive_init(agreement.get()));
  expectDone(EVP_PKEY_derive_set_peer(agreement.get(), theirs.get()));
  expectDone(EVP_PKEY_derive(agreement.get(), bytes(secret), &size));  // refuses keys that give a known secret
  return SecretBytes(std::move(secret));
}

SecretBytes deriveKey(const QByteArray &secret, const QByteArray &salt, const QByteArray &info) {
  // Fetched once, on the first call, and kept for the life of the program.
  static EVP_KDF *const method = EVP_KDF_fetch(nullptr, "HKDF", nullptr);
  const std::unique_ptr<EVP_KDF_CTX, decltype(&EVP_KDF_CTX_free)> derivation(EVP_KDF_CTX_new(method),
                                                                             &EVP_KDF_CTX_free);
  const auto part = [](const char *name, const QByteArray &value) {
    return OSSL_PARAM_construct_octet_string(name, const_cast<char *>(value.constData()), value.size());
  };
  char digest[] = "SHA256";
  // The parameters only point to the caller's arrays and to digest, so these must live until the
  // derivation is done. The last entry marks the end of the list.
  const OSSL_PARAM parts[]{OSSL_PARAM_construct_utf8_string(OSSL_KDF_PARAM_DIGEST, digest, 0),
                           part(OSSL_KDF_PARAM_KEY, secret), part(OSSL_KDF_PARAM_SALT, salt),
                           part(OSSL_KDF_PARAM_INFO, info), OSSL_PARAM_construct_end()};
  QByteArray key(32, Qt::Uninitialized);
  expectDone(EVP_KDF_derive(derivation.get(), bytes(key), key.size(), parts));
  return SecretBytes(std::move(key));
}

QByteArray fromBase64(QByteArray text) {
  const auto decoded =
      QByteArray::fromBase64Encoding(text.replace('+', '-').replace('/', '_'),
                                     QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors);
  // The comparison gives 1 or 0, so this is the number of padding signs, counting two at most.
  const qsizetype padding = text.endsWith("==") ? 2 : text.endsWith('=');
  // Qt drops a last character that alone holds no byte.
  if (!decoded || (text.size() - padding) % 4 == 1) throw FormatError("the text isn't valid base64");
  return *decoded;
}

QByteArray base64UrlNoPad(const QByteArray &bytes) {
  return bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

// Qt's own decoder takes four times as long, which is felt with a whole subscription.
QByteArray decodeBase64UrlStrict(QByteArrayView text) {
  QByteArray letters = text.toByteArray().replace('-', '+').replace('_', '/');
  // The block decoder needs whole groups of four: 6 letters get two signs, 7 get one, 8 get none.
  letters.append((4 - text.size() % 4) % 4, '=');
  QByteArray decoded(letters.size() / 4 * 3, Qt::Uninitialized);
  const int size = EVP_DecodeBlock(bytes(decoded), bytes(std::as_const(letters)), int(letters.size()));
  // The decoder counts padding as zero bytes: 6 letters fill two groups and give 6 bytes, of which
  // 6 * 3 / 4 = 4 are real.
  decoded.truncate(text.size() * 3 / 4);
  // Writing the bytes again exposes every other spelling: "QR" decodes to the same byte as "QQ"
  // and is refused, as are padding and the other alphabet. Empty text decodes to size 0 and is
  // refused too.
  if (size <= 0 || base64UrlNoPad(decoded) != text) throw FormatError("Invalid Base64URL value");
  return decoded;
}

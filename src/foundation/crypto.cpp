#include "crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "json.h"

namespace {

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

void expectDone(int result) {
  if (result != 1) throw std::runtime_error("the encryption library failed");
}

const uchar *bytes(const QByteArray &data) { return reinterpret_cast<const uchar *>(data.constData()); }
uchar *bytes(QByteArray &data) { return reinterpret_cast<uchar *>(data.data()); }

// Ready to encrypt or decrypt, with the associated data taken in.
Cipher beginCipher(bool encrypt, const QByteArray &key, const QByteArray &nonce, const QByteArray &associatedData) {
  if (key.size() != 32 || nonce.size() != nonceSize)
    throw std::invalid_argument("AES-256-GCM: wrong size of key or nonce");
  Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int size = 0;
  expectDone(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytes(key), bytes(nonce), encrypt));
  expectDone(EVP_CipherUpdate(cipher.get(), nullptr, &size, bytes(associatedData), int(associatedData.size())));
  return cipher;
}

QByteArray run(const Cipher &cipher, const QByteArray &input) {
  QByteArray output(input.size(), Qt::Uninitialized);
  int size = 0;
  expectDone(EVP_CipherUpdate(cipher.get(), bytes(output), &size, bytes(input), int(input.size())));
  return output;
}

}  // namespace

QByteArray randomBytes(qsizetype count) {
  QByteArray random(count, Qt::Uninitialized);
  expectDone(RAND_bytes(bytes(random), int(count)));
  return random;
}

SealedBox sealBox(const QByteArray &key, const QByteArray &text, const QByteArray &associatedData) {
  SealedBox box{.nonce = randomBytes(nonceSize), .cipherText = {}, .tag = QByteArray(tagSize, Qt::Uninitialized)};
  const Cipher cipher = beginCipher(true, key, box.nonce, associatedData);
  box.cipherText = run(cipher, text);
  int size = 0;
  expectDone(EVP_CipherFinal_ex(cipher.get(), nullptr, &size));
  expectDone(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, bytes(box.tag)));
  return box;
}

QByteArray openBox(const QByteArray &key, const SealedBox &box, const QByteArray &associatedData) {
  // A shorter tag would be easier to forge.
  if (box.tag.size() != tagSize || box.nonce.size() != nonceSize) throw DecryptionFailure();
  const Cipher cipher = beginCipher(false, key, box.nonce, associatedData);
  const QByteArray text = run(cipher, box.cipherText);
  QByteArray tag = box.tag;
  int size = 0;
  expectDone(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, bytes(tag)));
  if (EVP_CipherFinal_ex(cipher.get(), nullptr, &size) != 1) throw DecryptionFailure();
  return text;
}

bool isSignatureValid(const QByteArray &publicKey, const QByteArray &text, const QByteArray &signature) {
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes(publicKey), publicKey.size()), &EVP_PKEY_free);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  return key && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(check.get(), bytes(signature), signature.size(), bytes(text), text.size()) == 1;
}

QByteArray fromBase64(QByteArray text) {
  const auto decoded =
      QByteArray::fromBase64Encoding(text.replace('+', '-').replace('/', '_'),
                                     QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors);
  const qsizetype padding = text.endsWith("==") ? 2 : text.endsWith('=');
  // Qt drops a last character that alone holds no byte.
  if (!decoded || (text.size() - padding) % 4 == 1) throw FormatError("the text isn't valid base64");
  return *decoded;
}

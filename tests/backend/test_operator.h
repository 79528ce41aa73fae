#pragma once

#include <openssl/evp.h>

#include <memory>

#include "config_envelope.h"
#include "crypto.h"

// Publishes configurations as the operator does.
class TestOperator {
 public:
  Deployment::Backend deployment(const QStringList &sources = {}) const {
    return {.configSources = sources,
            .contentKey = base64(m_contentKey),
            .verificationKey = base64(publicKey()),
            .authentication = "Tarsil"};
  }

  QByteArray seal(const QByteArray &payload, const QByteArray &associatedData = {}) const {
    Json envelope{{"format", "tarsil-config"}, {"version", 1}, {"alg", "A256GCM"}, {"sig", "Ed25519"}};
    envelope["kid"] = remoteConfigKeyId(publicKey());
    const QByteArray data = associatedData.isEmpty() ? linesOf(envelope) : associatedData;
    const SealedBox box = sealBox(m_contentKey, payload, data);
    envelope["nonce"] = base64(box.nonce);
    envelope["ciphertext"] = base64(box.cipherText);
    envelope["tag"] = box.tag.toBase64(QByteArray::Base64UrlEncoding);  // padded, which is allowed
    envelope["signature"] = base64(sign(linesOf(envelope)));
    return dumpJson(envelope);
  }

  // A configuration that lists these hosts.
  QByteArray publish(const QList<QUrl> &hosts) const {
    Json payload{{"Authentication", "Tarsil"}, {"hosts", Json::array()}};
    for (const QUrl &host : hosts) payload["hosts"].push_back(host);
    return seal(dumpJson(payload));
  }

 private:
  static QString base64(const QByteArray &bytes) {
    return QString::fromLatin1(bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals));
  }

  static QByteArray linesOf(const Json &values) {
    QByteArrayList lines;
    for (const Json &value : values)
      lines.append(QByteArray::fromStdString(value.is_string() ? value.get<std::string>() : value.dump()));
    return lines.join('\n');
  }

  QByteArray publicKey() const {
    QByteArray key(32, Qt::Uninitialized);
    size_t size = key.size();
    EVP_PKEY_get_raw_public_key(m_key.get(), reinterpret_cast<uchar *>(key.data()), &size);
    return key;
  }

  QByteArray sign(const QByteArray &text) const {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    QByteArray signature(64, Qt::Uninitialized);
    size_t size = signature.size();
    EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, m_key.get());
    EVP_DigestSign(context.get(), reinterpret_cast<uchar *>(signature.data()), &size,
                   reinterpret_cast<const uchar *>(text.constData()), text.size());
    return signature;
  }

  QByteArray m_contentKey = randomBytes(32);
  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> m_key{EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"),
                                                            &EVP_PKEY_free};
};

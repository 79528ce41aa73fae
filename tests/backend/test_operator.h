#pragma once

#include "config_envelope.h"
#include "crypto.h"

// Publishes configurations as the operator does.
class TestOperator {
 public:
  Deployment::Backend deployment(const QStringList &sources = {}) const {
    return {.configSources = sources,
            .contentKey = base64UrlNoPad(m_contentKey),
            .verificationKey = base64UrlNoPad(publicSigningKey(m_signingKey)),
            .authentication = "Tarsil"};
  }

  QByteArray seal(const QByteArray &payload, const QByteArray &associatedData = {}) const {
    Json envelope{{"format", "tarsil-config"}, {"version", 1}, {"alg", "A256GCM"}, {"sig", "Ed25519"}};
    envelope["kid"] = remoteConfigKeyId(publicSigningKey(m_signingKey));
    const QByteArray data = associatedData.isEmpty() ? linesOf(envelope) : associatedData;
    const SealedBox box = sealBox(m_contentKey, payload, data);
    envelope["nonce"] = base64UrlNoPad(box.nonce);
    envelope["ciphertext"] = base64UrlNoPad(box.cipherText);
    envelope["tag"] = box.tag.toBase64(QByteArray::Base64UrlEncoding);  // padded, which is allowed
    envelope["signature"] = base64UrlNoPad(signText(m_signingKey, linesOf(envelope)));
    return dumpJson(envelope);
  }

  // A configuration that lists these hosts.
  QByteArray publish(const QList<QUrl> &hosts) const {
    Json payload{{"Authentication", "Tarsil"}, {"hosts", Json::array()}};
    for (const QUrl &host : hosts) payload["hosts"].push_back(host);
    return seal(dumpJson(payload));
  }

 private:
  static QByteArray linesOf(const Json &values) {
    QByteArrayList lines;
    for (const Json &value : values)
      lines.append(QByteArray::fromStdString(value.is_string() ? value.get<std::string>() : value.dump()));
    return lines.join('\n');
  }

  QByteArray m_contentKey = randomBytes(32);
  QByteArray m_signingKey = randomBytes(32);
};

#pragma once

#include "gateway_protocol.h"

// The operator's side of the protocol.
class TestGateway {
 public:
  SecureGatewaySettings settings() const {
    return {.label = "tarsil-subscription-v2",
            .keyId = "sandbox-1",
            .serverEncryptionPublicKey = publicAgreementKey(m_encryptionKey),
            .serverSigningPublicKey = publicSigningKey(m_signingKey)};
  }

  Json open(const Json &envelope) const {
    Json head = envelope;
    for (const char *key : {"nonce", "ciphertext", "tag"}) head.erase(key);
    const SealedBox box{
        .nonce = bytes(envelope["nonce"]), .cipherText = bytes(envelope["ciphertext"]), .tag = bytes(envelope["tag"])};
    return parseJson(openBox(keyFor(envelope, "request"), box, canonicalJson(head)));
  }

  Json answer(const Json &envelope, const QByteArray &payload) const {
    Json reply{{"v", 1}, {"kid", "sandbox-1"}, {"request_id", envelope["request_id"]}};
    const SealedBox box = sealBox(keyFor(envelope, "response"), payload, canonicalJson(reply));
    reply["nonce"] = base64UrlNoPad(box.nonce);
    reply["ciphertext"] = base64UrlNoPad(box.cipherText);
    reply["tag"] = base64UrlNoPad(box.tag);
    reply["news"] = "that older programs don't know";
    return sign(reply);
  }

  Json sign(Json reply) const {
    reply["signature"] = base64UrlNoPad(signText(m_signingKey, canonicalJson(reply)));
    return reply;
  }

 private:
  static QByteArray bytes(const Json &text) { return decodeBase64UrlStrict(text.get<std::string>()); }
  SecretBytes keyFor(const Json &envelope, const QString &direction) const {
    return deriveGatewayKey(agreeOnSecret(m_encryptionKey, bytes(envelope["epk"])), settings(), direction,
                            jsonToText(envelope["request_id"]));
  }

  QByteArray m_encryptionKey = randomBytes(32);
  QByteArray m_signingKey = randomBytes(32);
};

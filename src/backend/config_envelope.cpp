#include "config_envelope.h"

#include <QCryptographicHash>

#include "crypto.h"
#include "failures.h"

constexpr qsizetype keySize = 32;
constexpr qsizetype signatureSize = 64;

using Reason = RemoteConfigCipherFailure;

[[noreturn]] static void refuse(Reason reason, const char *message) {
  throw RemoteConfigEnvelopeError(reason, QString::fromLatin1(message));
}

static Json readJson(const QByteArray &text, Reason reason, const char *message) {
  try {
    return parseJson(text);
  } catch (const FormatError &) {
    refuse(reason, message);
  }
}

static QByteArray decodeBase64Url(const QString &text) {
  try {
    return fromBase64(text.trimmed().toUtf8());
  } catch (const FormatError &) {
    refuse(Reason::invalidEnvelope, "Invalid remote config Base64URL value");
  }
}

static void expectEnvelope(const Json &envelope) {
  if (!envelope.is_object()) refuse(Reason::invalidEnvelope, "Invalid remote config envelope");
  const Json header{{"format", "tarsil-config"}, {"version", 1}, {"alg", "A256GCM"}, {"sig", "Ed25519"}};
  for (const auto &[key, value] : header.items())
    if (envelope.value(key, Json()) != value) refuse(Reason::invalidEnvelope, "Unsupported remote config envelope");
  for (const char *key : {"kid", "nonce", "ciphertext", "tag", "signature"})
    if (const Json value = envelope.value(key, Json()); !value.is_string() || value == "")
      refuse(Reason::invalidEnvelope, "Incomplete remote config envelope");
}

// The values as they are written, one a line.
static QByteArray linesOf(const Json &envelope, std::initializer_list<const char *> keys) {
  QByteArrayList lines;
  for (const char *key : keys) {
    const Json &value = envelope[key];
    lines.append(QByteArray::fromStdString(value.is_string() ? value.get<std::string>() : value.dump()));
  }
  return lines.join('\n');
}

Json openRemoteConfigEnvelope(const QByteArray &text, const Deployment::Backend &keys) {
  const Json envelope = readJson(text, Reason::invalidEnvelope, "Invalid remote config envelope");
  expectEnvelope(envelope);

  const QByteArray contentKey = decodeBase64Url(keys.contentKey);
  const QByteArray verificationKey = decodeBase64Url(keys.verificationKey);
  const SealedBox box{.nonce = decodeBase64Url(jsonToText(envelope["nonce"])),
                      .cipherText = decodeBase64Url(jsonToText(envelope["ciphertext"])),
                      .tag = decodeBase64Url(jsonToText(envelope["tag"]))};
  const QByteArray signature = decodeBase64Url(jsonToText(envelope["signature"]));
  if (contentKey.size() != keySize || verificationKey.size() != keySize || box.nonce.size() != nonceSize ||
      box.tag.size() != tagSize || signature.size() != signatureSize)
    refuse(Reason::invalidKeyMaterial, "Invalid remote config key material");

  if (envelope["kid"] != Json(remoteConfigKeyId(verificationKey)))
    refuse(Reason::keyMismatch, "Remote config key ID mismatch");
  const QByteArray signedText =
      linesOf(envelope, {"format", "version", "alg", "sig", "kid", "nonce", "ciphertext", "tag"});
  if (!isSignatureValid(verificationKey, signedText, signature))
    refuse(Reason::signature, "Remote config signature verification failed");

  QByteArray content;
  try {
    content = openBox(contentKey, box, linesOf(envelope, {"format", "version", "alg", "sig", "kid"}));
  } catch (const DecryptionFailure &) {
    refuse(Reason::decryption, "Remote config decryption failed");
  }
  Json payload = readJson(content, Reason::invalidPayload, "Invalid decrypted remote config");
  if (!payload.is_structured()) refuse(Reason::invalidPayload, "Invalid decrypted remote config");
  return payload;
}

QByteArray remoteConfigKeyId(const QByteArray &verificationKey) {
  return QCryptographicHash::hash(verificationKey, QCryptographicHash::Sha256).toHex().left(16);
}

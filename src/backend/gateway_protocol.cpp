/*
 * Makes, signs and seals requests and opens their answers, without network or shared state. On the
 * way out canonicalJson gives the bytes to be signed, the text to be sealed and the data bound to
 * the seal. On the way back openResponse checks the head, the signature, the seal and the status
 * in this order, so the payload is parsed only after the checks before it have passed. The
 * SealedRequest has to be kept until then, because its id and shared secret go into the key of the
 * answer.
 */
#include "gateway_protocol.h"

#include <QCryptographicHash>
#include <map>

#include "failures.h"

constexpr int protocolVersion = 1;

// Works from the inside out and rebuilds each object with sorted keys. Arrays keep their order,
// since it is part of their meaning.
static Json canonicalizeJson(Json value) {
  if (value.is_array())
    for (Json &element : value) element = canonicalizeJson(std::move(element));
  if (!value.is_object()) return value;
  // Sorting the UTF-8 bytes would give another order beyond U+FFFF: U+1F600 starts with the unit
  // D83D and comes before U+FF5E here, but its first byte F0 would put it after EF. Both sides
  // need the same order, or signatures don't match.
  std::map<QString, Json> members;  // QString compares UTF-16 units
  for (auto &[key, member] : value.get_ref<Json::object_t &>())
    members.emplace(jsonToText(key), canonicalizeJson(std::move(member)));
  Json sorted = Json::object();
  // Json keeps its members in the order in which they were added, so appending them from the map
  // leaves them sorted in the written text.
  for (auto &[key, member] : members)
    sorted.get_ref<Json::object_t &>().emplace_back(key.toStdString(), std::move(member));
  return sorted;
}

QByteArray canonicalJson(Json value) { return dumpJson(canonicalizeJson(std::move(value))); }

Json newGatewayBody(const QString &operation, const Json &members, std::chrono::system_clock::time_point now) {
  // The time is rounded down to whole seconds. 18 random bytes make a nonce of 24 characters,
  // which needs no padding.
  Json body{{"op", operation},
            {"timestamp", std::chrono::floor<std::chrono::seconds>(now.time_since_epoch()).count()},
            {"nonce", base64UrlNoPad(randomBytes(18))}};
  // The caller's members are laid over these three, so one named "op", "timestamp" or "nonce"
  // would replace it.
  body.update(members);
  return body;
}

Json signRequest(Json body, const QByteArray &deviceKey) {
  // The right side is evaluated first, so the signed text doesn't hold "signature" yet. Whoever
  // checks it has to take that member out again, as expectSignature does with answers.
  body["signature"] = base64UrlNoPad(signText(deviceKey, SecretBytes(canonicalJson(body))));
  return body;
}

SecretBytes deriveGatewayKey(const QByteArray &sharedSecret, const SecureGatewaySettings &settings,
                             const QString &direction, const QString &requestId) {
  // Direction and id are part of the purpose, so one shared secret gives a different key for each
  // way. With label "L" and id "ab" the purposes are "L/request|ab" and "L/response|ab".
  const QString protocol = settings.label + u'|' + settings.keyId;
  const QString purpose = settings.label + u'/' + direction + u'|' + requestId;
  return deriveKey(sharedSecret, QCryptographicHash::hash(protocol.toUtf8(), QCryptographicHash::Sha256),
                   purpose.toUtf8());
}

// The members that tell to which exchange a message belongs. Whoever opens it must know them.
static Json headOf(const SealedRequest &request, const SecureGatewaySettings &settings) {
  return {{"v", protocolVersion}, {"kid", settings.keyId}, {"request_id", request.id}};
}

SealedRequest sealRequest(const Json &signedBody, const SecureGatewaySettings &settings) {
  // This key pair is made for one request. Its private half ends with this function; what is kept
  // for the answer is the shared secret.
  const SecretBytes ours(randomBytes(32));
  SealedRequest request{.id = QString::fromLatin1(randomBytes(16).toHex()),
                        .sharedSecret = agreeOnSecret(ours, settings.serverEncryptionPublicKey)};
  request.envelope = headOf(request, settings);
  // The public half has to be in the envelope before sealBox runs, since the seal covers the
  // members present then: v, kid, request_id and epk. Nonce, ciphertext and tag result from
  // sealing and can only follow.
  request.envelope["epk"] = base64UrlNoPad(publicAgreementKey(ours));
  const SealedBox box = sealBox(deriveGatewayKey(request.sharedSecret, settings, "request", request.id),
                                SecretBytes(canonicalJson(signedBody)), canonicalJson(request.envelope));
  request.envelope["nonce"] = base64UrlNoPad(box.nonce);
  request.envelope["ciphertext"] = base64UrlNoPad(box.cipherText);
  request.envelope["tag"] = base64UrlNoPad(box.tag);
  return request;
}

static void expectSignature(Json &envelope, const SecureGatewaySettings &settings) {
  // The signature doesn't cover itself, so it is taken out before the text to be checked is
  // written. It is decoded first, because erasing ends the reference into the envelope.
  const QByteArray signature = decodeBase64UrlStrict(requireNonEmptyStringField(envelope, "signature"));
  envelope.erase("signature");
  envelope = canonicalizeJson(std::move(envelope));
  if (!isSignatureValid(settings.serverSigningPublicKey, dumpJson(envelope), signature))
    throw SubscriptionV2Exception("invalid_server_signature");
}

static SecretBytes openEnvelope(const Json &envelope, const SealedRequest &request,
                                const SecureGatewaySettings &settings) {
  SealedBox box;
  box.cipherText = decodeBase64UrlStrict(requireNonEmptyStringField(envelope, "ciphertext"));
  box.nonce = decodeBase64UrlStrict(requireNonEmptyStringField(envelope, "nonce"));
  box.tag = decodeBase64UrlStrict(requireNonEmptyStringField(envelope, "tag"));
  const SecretBytes key = deriveGatewayKey(request.sharedSecret, settings, "response", request.id);
  // The head is built from our own request and not read from the answer. Unlike the head of a
  // request it has no epk.
  return SecretBytes(openBox(key, box, canonicalJson(headOf(request, settings))));
}

static Json dataOf(Json payload) {
  if (!payload.is_object()) throw SubscriptionV2Exception("invalid_response_payload");
  // The number 1 alone means success. A missing status, true or "1" counts as a refusal.
  if (payload.value("status", Json()) != 1) {
    // A string becomes the code as it is, null or a missing member becomes
    // "subscription_v2_rejected", and another value is written out as JSON, so 7 gives "7".
    const Json error = payload.value("error", Json("subscription_v2_rejected"));
    throw SubscriptionV2Exception(error.is_null()     ? "subscription_v2_rejected"
                                  : error.is_string() ? jsonToText(error)
                                                      : QString::fromUtf8(dumpJson(error)));
  }
  if (!payload.contains("data") || !payload["data"].is_object()) throw SubscriptionV2Exception("invalid_response_data");
  return std::move(payload["data"]);
}

GatewayAnswer openResponse(Json envelope, const SealedRequest &request, const SecureGatewaySettings &settings) {
  const Json head = headOf(request, settings);
  // v, kid and request_id must equal those of the request; further members are let through. An
  // answer to another request is thus told apart before a key is derived.
  const bool isOurs = envelope.is_object() && std::all_of(head.items().begin(), head.items().end(), [&](auto &member) {
                        return envelope.value(member.key(), Json()) == member.value();
                      });
  if (!isOurs) throw SubscriptionV2Exception("invalid_response_envelope");
  try {
    expectSignature(envelope, settings);
    const SecretBytes text = openEnvelope(envelope, request, settings);
    return {.data = dataOf(parseJson(text)), .size = text.size()};
  } catch (const SubscriptionV2Exception &) {
    throw;
  } catch (const std::exception &) {
    // Failures of another type, such as those from parsing the text, get this one code, so callers
    // have to expect SubscriptionV2Exception alone for a bad answer.
    throw SubscriptionV2Exception("invalid_response_payload");
  }
}

// The reference points into data, which therefore has to outlive it and must not lose this member
// meanwhile.
const std::string &requireNonEmptyStringField(const Json &data, const char *key) {
  const auto found = data.find(key);
  if (found == data.end() || !found->is_string() || *found == "")
    throw SubscriptionV2Exception(QStringLiteral("invalid_") + key);
  return found->get_ref<const std::string &>();
}

qint64 requireIntField(const Json &data, const char *key) {
  const auto found = data.find(key);
  // 5 is taken, while 5.0 and "5" are refused.
  if (found == data.end() || !found->is_number_integer())
    throw SubscriptionV2Exception(QStringLiteral("invalid_") + key);
  return found->get<qint64>();
}

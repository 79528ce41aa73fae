#include <benchmark/benchmark.h>

#include "../tests/backend/test_gateway.h"

// One exchange with the gateway: a request is signed and sealed, its answer is verified and opened. Beside it stands
// the bare cryptography of the same exchange; the program may take a millisecond more. An account has some 40 nodes.
// With 1000 of them the difference is the reading of so much JSON.

static const TestGateway gateway;
static const SecureGatewaySettings settings = gateway.settings();
static const QByteArray deviceKey = randomBytes(32);

static QByteArray payloadWith(qint64 nodes) {
  Json list = Json::array();
  for (qint64 i = 0; i < nodes; ++i)
    list.push_back(
        {{"id", i}, {"name", "香港 " + QString::number(i)}, {"type", "vmess"}, {"rate", 1.5}, {"tags", {"HK"}}});
  return dumpJson({{"status", 1}, {"data", {{"nodes", list}}}});
}

static SealedRequest newRequest() {
  const Json members{{"device_id", "0123456789abcdef01234567"}};
  return sealRequest(signRequest(newGatewayBody("get_nodes", members, std::chrono::system_clock::now()), deviceKey),
                     settings);
}

static void wholeExchange(benchmark::State &bench) {
  const SealedRequest request = newRequest();
  const QByteArray answer = dumpJson(gateway.answer(request.envelope, payloadWith(bench.range(0))));
  for (auto _ : bench) {
    benchmark::DoNotOptimize(dumpJson(newRequest().envelope));
    benchmark::DoNotOptimize(openResponse(parseJson(answer), request, settings));
  }
}

static void bareCryptography(benchmark::State &bench) {
  const SealedRequest request = newRequest();
  const QByteArray body = dumpJson(gateway.open(request.envelope)), head(100, 'h'),
                   payload = payloadWith(bench.range(0));
  const QByteArray salt = randomBytes(32), key = randomBytes(32);
  const SealedBox answer = sealBox(key, payload, head);
  const QByteArray signedText(payload.size() * 4 / 3, 's'), serverKey = randomBytes(32);
  const QByteArray signature = signText(serverKey, signedText), publicKey = publicSigningKey(serverKey);
  for (auto _ : bench) {
    benchmark::DoNotOptimize(signText(deviceKey, body));
    const QByteArray ours = randomBytes(32);
    benchmark::DoNotOptimize(publicAgreementKey(ours));
    const QByteArray secret = agreeOnSecret(ours, settings.serverEncryptionPublicKey);
    benchmark::DoNotOptimize(sealBox(deriveKey(secret, salt, head), body, head));

    benchmark::DoNotOptimize(isSignatureValid(publicKey, signedText, signature));
    benchmark::DoNotOptimize(deriveKey(secret, salt, head));
    benchmark::DoNotOptimize(openBox(key, answer, head));
  }
}

BENCHMARK(bareCryptography)->Arg(40)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK(wholeExchange)->Arg(40)->Arg(1000)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();

#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QTemporaryDir>
#include <QtEndian>
#include <thread>

#include "../tests/foundation/event_loop_stall.h"
#include "core_api.h"

// What the link to the core costs: a call and its reply beside the bare exchange of the same bytes over a local socket,
// and the core's whole list of 2,000 nodes in 50 groups beside its parsing. Either stays below twice the other. The
// event loop's longest standstill meanwhile is `stall_ms`.

const QTemporaryDir folder;

QByteArray framed(const QByteArray &message) {
  QByteArray length(4, 0);
  qToLittleEndian(quint32(message.size()), length.data());
  return length + message;
}

QByteArray nodeList() {
  Json proxies = Json::object(), nodes = Json::array(), all = Json::array();
  for (int i = 0; i < 2000; ++i) {
    const std::string name = "🇭🇰 香港 " + std::to_string(i);
    nodes.push_back(name);
    proxies[name] = {{"name", name}, {"type", "Vmess"}};
  }
  for (int i = 0; i < 50; ++i) {
    const std::string name = "Group " + std::to_string(i);
    all.push_back(name);
    proxies[name] = {{"name", name}, {"type", "Selector"}, {"all", nodes}, {"now", nodes[0]}, {"hidden", false}};
  }
  all.insert(all.end(), nodes.begin(), nodes.end());
  return dumpJson({{"proxies", proxies}, {"all", all}});
}

// Answers each message with one that holds its id, from a thread of its own.
class Answers {
 public:
  Answers(const QString &path, const QByteArray &result) : m_result(result) {
    sockaddr_un address{AF_UNIX, {}};
    std::copy_n(QFile::encodeName(path).constData(), path.size() + 1, address.sun_path);
    if (connect(m_socket, reinterpret_cast<sockaddr *>(&address), sizeof(address)) != 0) std::abort();
    m_thread = std::thread([this] { answer(); });
  }
  ~Answers() {
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    close(m_socket);
  }

 private:
  void answer() {
    QByteArray request(4096, 0);
    while (recv(m_socket, request.data(), size_t(request.size()), 0) > 0) {
      const QByteArray id = request.mid(4).split('"').value(3);
      const QByteArray reply = framed(R"({"id":")" + id + R"(","result":)" + m_result + "}");
      for (qsizetype sent = 0; sent < reply.size();)
        sent += send(m_socket, reply.constData() + sent, size_t(reply.size() - sent), MSG_NOSIGNAL);
    }
  }

  const QByteArray m_result;
  const int m_socket = socket(AF_UNIX, SOCK_STREAM, 0);
  std::thread m_thread;
};

const QByteArray traffic = R"({"up":1024,"down":1048576})";

void bareExchange(benchmark::State &state) {
  QLocalServer server;
  server.listen(folder.filePath("bare"));
  Answers core(server.fullServerName(), traffic);
  server.waitForNewConnection(1000);
  QLocalSocket *const socket = server.nextPendingConnection();
  const QByteArray request = framed(R"({"id":"12345","method":"getTraffic","arguments":true})");
  const QByteArray reply = framed(R"({"id":"12345","result":)" + traffic + "}");
  QEventLoop loop;
  QObject::connect(socket, &QLocalSocket::readyRead, [&] {
    if (socket->bytesAvailable() < reply.size()) return;
    socket->readAll();
    if (state.KeepRunning())
      socket->write(request);
    else
      loop.quit();
  });
  state.KeepRunning();
  socket->write(request);
  loop.exec();
}
BENCHMARK(bareExchange)->UseRealTime();

struct Link {
  explicit Link(const QByteArray &result) : core((server.listen(), server.path()), result) {
    while (!server.connection()) QCoreApplication::processEvents();
  }

  IpcServer server{folder.filePath("core")};
  CoreProcessHost host{server, {}};
  CoreRpcClient client{server};
  CoreApi api{host, client, AppPaths(folder.path())};
  Answers core;
};

QCoro::Task<> callAgain(benchmark::State &state, const CoreApi &api) {
  for (auto _ : state) benchmark::DoNotOptimize(co_await api.getTraffic(true));
}

void callAndReply(benchmark::State &state) {
  const Link link(traffic);
  QCoro::waitFor(callAgain(state, link.api));
}
BENCHMARK(callAndReply)->UseRealTime();

void parseNodes(benchmark::State &state) {
  const QByteArray reply = R"({"id":"1","result":)" + nodeList() + "}";
  for (auto _ : state) benchmark::DoNotOptimize(parseJson(reply));
}
BENCHMARK(parseNodes)->UseRealTime()->Unit(benchmark::kMillisecond);

QCoro::Task<> askAgain(benchmark::State &state, const CoreApi &api) {
  for (auto _ : state) benchmark::DoNotOptimize(co_await whileWanted({}, api.getProxies()));
}

void askForNodes(benchmark::State &state) {
  const Link link(nodeList());
  const EventLoopStall stall;
  QCoro::waitFor(askAgain(state, link.api));
  state.counters["stall_ms"] = stall.longest();
}
BENCHMARK(askForNodes)->UseRealTime()->Unit(benchmark::kMillisecond);

int main(int argc, char **argv) {
  const QCoreApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}

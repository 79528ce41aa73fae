#include "edge_connection.h"

#include <QElapsedTimer>
#include <QNetworkProxy>
#include <QSslConfiguration>

#include "time_limit.h"

using namespace std::chrono_literals;

EdgeConnection::EdgeConnection() {
  m_socket.setProxy(QNetworkProxy::NoProxy);
  QSslConfiguration settings = QSslConfiguration::defaultConfiguration();
  settings.setAllowedNextProtocols({"http/1.1"});
  m_socket.setSslConfiguration(settings);
}

// Until the event, or the socket's error.
QCoro::Task<> EdgeConnection::waitFor(SharedResult<> event, std::chrono::milliseconds limit) {
  const auto failed = QObject::connect(&m_socket, &QAbstractSocket::errorOccurred, [this, event] {
    event.fail(std::runtime_error(m_socket.errorString().toStdString()));
  });
  const auto ended = co_await outcomeOf(withTimeLimit(event.join(), limit));
  QObject::disconnect(failed);
  ended.get();
}

QCoro::Task<std::chrono::microseconds> EdgeConnection::connect(QString address, int port,
                                                               std::chrono::milliseconds limit) {
  const SharedResult<> connected;
  QElapsedTimer time;
  qint64 taken = 0;
  QObject::connect(&m_socket, &QAbstractSocket::connected, &m_socket, [&, connected] {
    taken = time.nsecsElapsed() / 1000;
    connected.succeed();
  });
  time.start();
  m_socket.connectToHost(address, quint16(port));
  const auto ended = co_await outcomeOf(waitFor(connected, limit));
  QObject::disconnect(&m_socket, &QAbstractSocket::connected, &m_socket, nullptr);
  ended.get();
  co_return std::chrono::microseconds(taken);
}

QCoro::Task<> EdgeConnection::encrypt(QString name) {
  const SharedResult<> encrypted;
  QObject::connect(&m_socket, &QSslSocket::encrypted, &m_socket, [encrypted] { encrypted.succeed(); });
  m_socket.setPeerVerifyName(name);
  m_socket.startClientEncryption();
  co_await waitFor(encrypted, 3s);
}

QCoro::Task<> EdgeConnection::exchange(QByteArray request, Take take) {
  const SharedResult<> done;
  const auto read = QObject::connect(&m_socket, &QIODevice::readyRead, [&, done] {
    if (!take(m_socket.readAll())) done.succeed();
  });
  QObject::connect(&m_socket, &QAbstractSocket::disconnected, &m_socket, [done] { done.succeed(); });
  m_socket.write(request);
  co_await outcomeOf(waitFor(done, 4s));  // what came until then counts
  QObject::disconnect(read);
}

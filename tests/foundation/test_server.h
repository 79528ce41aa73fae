#pragma once

#include <QSslConfiguration>
#include <QSslSocket>
#include <QTcpServer>
#include <QTimer>
#include <QUrl>
#include <functional>

// A web server that keeps what it got, and answers as the test says. With an identity it speaks TLS.
class TestServer : public QTcpServer {
 public:
  using Answer = std::function<void(QTcpSocket &client, const QByteArray &request)>;

  explicit TestServer(Answer answer, const QSslConfiguration *identity = nullptr)
      : m_answer(std::move(answer)), m_identity(identity) {
    listen(QHostAddress::LocalHost);
  }

  QList<QByteArray> requests;  // head and body

  QUrl url(const QString &path = {}, const QString &host = "127.0.0.1") const {
    return QUrl(QStringLiteral("%1://%2:%3%4").arg(m_identity ? "https" : "http", host).arg(serverPort()).arg(path));
  }
  void setAnswer(Answer answer) { m_answer = std::move(answer); }

 protected:
  void incomingConnection(qintptr descriptor) override {
    auto *client = new QSslSocket(this);
    client->setSocketDescriptor(descriptor);
    connect(client, &QSslSocket::readyRead, this, [=, this, bytes = QByteArray()]() mutable {
      bytes += client->readAll();
      while (const qsizetype size = wholeRequest(bytes)) {
        requests.append(bytes.left(size));
        bytes.remove(0, size);
        m_answer(*client, requests.last());
      }
    });
    connect(client, &QSslSocket::disconnected, client, &QObject::deleteLater);
    if (!m_identity) return;
    client->setSslConfiguration(*m_identity);
    client->startServerEncryption();
  }

 private:
  // 0 until all of it is there.
  static qsizetype wholeRequest(const QByteArray &bytes) {
    const qsizetype head = bytes.indexOf("\r\n\r\n") + 4;
    if (head < 4) return 0;
    const QByteArray lower = bytes.left(head).toLower();
    const qsizetype length = lower.indexOf("content-length:");
    const qsizetype body = length < 0 ? 0 : lower.mid(length + 15).split('\r').first().trimmed().toLongLong();
    return bytes.size() < head + body ? 0 : head + body;
  }

  Answer m_answer;
  const QSslConfiguration *m_identity;
};

inline QByteArray httpAnswer(int status, const QByteArray &body, const QByteArray &headers = {}) {
  return "HTTP/1.1 " + QByteArray::number(status) + " status\r\n" + headers +
         "Content-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" + body;
}

inline TestServer::Answer answerWith(int status, const QByteArray &body, const QByteArray &headers = {}) {
  return [=](QTcpSocket &client, const QByteArray &) { client.write(httpAnswer(status, body, headers)); };
}

inline void staySilent(QTcpSocket &, const QByteArray &) {}
inline void hangUp(QTcpSocket &client, const QByteArray &) { client.disconnectFromHost(); }
inline void answerForEver(QTcpSocket &client, const QByteArray &) {
  client.write("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\n");
  auto *timer = new QTimer(&client);
  timer->callOnTimeout(&client, [&client] { client.write("#"); });
  timer->start(20);
}

#pragma once

#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

// A site with one page, somewhere outside.
class Site : public QTcpServer {
 public:
  explicit Site(const QByteArray &text = "hello") : page(text) {
    listen(QHostAddress::LocalHost);
    connect(this, &QTcpServer::newConnection, this, [this] {
      QTcpSocket *visitor = nextPendingConnection();
      connect(visitor, &QTcpSocket::readyRead, this, [=, this] {
        visitor->readAll();
        visitor->write("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + page);
        visitor->disconnectFromHost();
      });
    });
  }
  QString address() const { return QStringLiteral("127.0.0.1:%1").arg(serverPort()); }

  QByteArray page;
};

// What a browser that uses the proxy on this port gets from a host, without the head.
inline QByteArray load(const QByteArray &host, int port) {
  QTcpSocket browser;
  browser.connectToHost(QHostAddress::LocalHost, port);
  browser.write("GET http://" + host + "/ HTTP/1.1\r\nHost: " + host + "\r\n\r\n");
  const auto isOver = [&] { return browser.state() == QTcpSocket::UnconnectedState; };
  if (!QTest::qWaitFor(isOver, 5000)) return {};
  const QByteArray answer = browser.readAll();
  return answer.mid(answer.indexOf("\r\n\r\n") + 4);
}

// A page of so many bytes, again until one transfer falls whole into a second of the program's own.
inline bool fetchUntil(const std::function<bool()> &isShown, int port, Site &site, int kilobytes) {
  site.page = QByteArray(kilobytes << 10, 'x');
  for (int attempt = 0; attempt < 8; ++attempt)
    if (load("site.test", port) == site.page && QTest::qWaitFor(isShown, 2500)) return true;
  return false;
}

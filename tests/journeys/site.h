#pragma once

#include <QTest>

#include "../foundation/test_server.h"

// A site with one page, somewhere outside.
class Site : public TestServer {
 public:
  explicit Site(const QByteArray &text = "hello")
      : TestServer([this](QTcpSocket &visitor, const QByteArray &) {
          visitor.write(httpAnswer(200, page));
          visitor.disconnectFromHost();
        }),
        page(text) {}
  QString address() const { return url().authority(); }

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

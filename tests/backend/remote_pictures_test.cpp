#include "remote_pictures.h"

#include <QBuffer>
#include <QImage>
#include <QTcpServer>
#include <QTcpSocket>

#include "../widgets/test_window.h"
#include "http_client.h"

QByteArray pictureOf(QSize size) {
  QImage picture(size, QImage::Format_Mono);
  picture.fill(1);
  QByteArray data;
  QBuffer buffer(&data);
  picture.save(&buffer, "png");
  return data;
}

// Answers every request with the same bytes, again and again if they shall never end.
class PictureServer : public QTcpServer {
 public:
  PictureServer(QByteArray head, QByteArray body, bool isEndless) {
    listen(QHostAddress::LocalHost);
    connect(this, &QTcpServer::newConnection, this, [=, this] {
      QTcpSocket *socket = nextPendingConnection();
      connect(socket, &QTcpSocket::readyRead, socket, [=] {
        socket->readAll();
        socket->write("HTTP/1.1 " + head + "\r\nConnection: close\r\n\r\n" + body);
        if (!isEndless) socket->disconnectFromHost();
      });
      if (isEndless) connect(socket, &QTcpSocket::bytesWritten, socket, [=] { socket->write(body); });
    });
  }
  QString address() const { return QStringLiteral("http://127.0.0.1:%1/a%20b.png?x=1&y=é").arg(serverPort()); }
};

class RemotePicturesTest : public QObject {
  Q_OBJECT

 private slots:
  void showsWhatIsAPicture_data() {
    QTest::addColumn<QByteArray>("head");
    QTest::addColumn<QByteArray>("body");
    QTest::addColumn<bool>("isEndless");
    QTest::addColumn<QSizeF>("shown");
    const QByteArray svg =
        "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'><image href='/dev/zero'/></svg>";
    QTest::newRow("small") << QByteArray("200 OK") << pictureOf({40, 20}) << false << QSizeF(40, 20);
    QTest::newRow("wider than its room") << QByteArray("200 OK") << pictureOf({400, 100}) << false << QSizeF(200, 50);
    QTest::newRow("missing") << QByteArray("404 Not Found") << pictureOf({40, 20}) << false << QSizeF(0, 0);
    QTest::newRow("a drawing that may name files") << QByteArray("200 OK") << svg << false << QSizeF(0, 0);
    QTest::newRow("never ends") << QByteArray("200 OK") << pictureOf({40, 20}).repeated(1000) << true << QSizeF(0, 0);
    QTest::newRow("would fill the memory") << QByteArray("200 OK") << pictureOf({7000, 7000}) << false << QSizeF(0, 0);
    QTest::newRow("leads to a file") << QByteArray("302 Found\r\nLocation: file:///etc/passwd") << QByteArray() << false
                                     << QSizeF(0, 0);
  }
  void showsWhatIsAPicture() {
    QFETCH(QByteArray, head);
    QFETCH(QByteArray, body);
    QFETCH(bool, isEndless);
    QFETCH(QSizeF, shown);
    PictureServer server(head, body, isEndless);
    HttpClient client(&goDirect);
    TestWindow page;
    page.engine.addImageProvider(RemotePictures::name,
                                 new RemotePictures([&client](const QUrl &address, const QObject *owner) {
                                   return fetchPicture(client, address, owner);
                                 }));
    page.engine.rootContext()->setContextProperty("place", server.address());
    // As the operator's texts show them.
    page.show("HtmlView { html: `<img src='${place}'>`; base: place; width: 200 }");

    const QQuickItem *picture = page.item("html-picture");
    const int ready = 1;
    QTRY_COMPARE_WITH_TIMEOUT(picture->property("status").toInt(), ready, 20'000);
    QCOMPARE(picture->size(), shown);
  }
};
QTEST_MAIN(RemotePicturesTest)
#include "remote_pictures_test.moc"

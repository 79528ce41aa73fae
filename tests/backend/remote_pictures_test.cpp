#include "remote_pictures.h"

#include <QBuffer>
#include <QImage>

#include "../foundation/test_server.h"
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

// Sends the same again and again.
static void pour(QTcpSocket &client, const QByteArray &) {
  const QByteArray bytes = pictureOf({40, 20}).repeated(1000);
  client.write("HTTP/1.1 200 OK\r\n\r\n" + bytes);
  QObject::connect(&client, &QTcpSocket::bytesWritten, [&client, bytes] { client.write(bytes); });
}

class RemotePicturesTest : public QObject {
  Q_OBJECT

 private slots:
  void showsWhatIsAPicture_data() {
    QTest::addColumn<TestServer::Answer>("answer");
    QTest::addColumn<QSizeF>("shown");
    const QByteArray svg =
        "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'><image href='/dev/zero'/></svg>";
    QTest::newRow("small") << answerWith(200, pictureOf({40, 20})) << QSizeF(40, 20);
    QTest::newRow("wider than its room") << answerWith(200, pictureOf({400, 100})) << QSizeF(200, 50);
    QTest::newRow("missing") << answerWith(404, pictureOf({40, 20})) << QSizeF(0, 0);
    QTest::newRow("a drawing that may name files") << answerWith(200, svg) << QSizeF(0, 0);
    QTest::newRow("never ends") << TestServer::Answer(pour) << QSizeF(0, 0);
    QTest::newRow("would fill the memory") << answerWith(200, pictureOf({7000, 7000})) << QSizeF(0, 0);
    QTest::newRow("leads to a file") << answerWith(302, {}, "Location: file:///etc/passwd\r\n") << QSizeF(0, 0);
  }
  void showsWhatIsAPicture() {
    QFETCH(TestServer::Answer, answer);
    QFETCH(QSizeF, shown);
    const TestServer server(answer);
    HttpClient client(&goDirect);
    TestWindow page;
    page.engine.addImageProvider(RemotePictures::name,
                                 new RemotePictures([&client](const QUrl &address, const QObject *owner) {
                                   return fetchPicture(client, address, owner);
                                 }));
    page.engine.rootContext()->setContextProperty("place", server.url("/a%20b.png?x=1&y=é").toString());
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

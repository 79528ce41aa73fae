#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <QSslCertificate>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslSocket>
#include <QTcpServer>
#include <QTemporaryFile>
#include <QTimer>
#include <QUrl>
#include <functional>
#include <memory>

#include "http_client.h"

// A certificate for 127.0.0.1 that signed itself. Who trusts it as an authority trusts the server that has it.
struct TestCertificate {
  QByteArray certificate;
  QByteArray key;

  TestCertificate() {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> pair(EVP_EC_gen("P-256"), &EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> x509(X509_new(), &X509_free);
    X509_set_version(x509.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(x509.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(x509.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(x509.get()), 3600);
    X509_set_pubkey(x509.get(), pair.get());
    X509_NAME *name = X509_get_subject_name(x509.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uchar *>("test"), -1, -1, 0);
    X509_set_issuer_name(x509.get(), name);
    for (const auto &[id, value] :
         {std::pair(NID_subject_alt_name, "IP:127.0.0.1"), {NID_basic_constraints, "CA:TRUE"}}) {
      X509_EXTENSION *extension = X509V3_EXT_conf_nid(nullptr, nullptr, id, value);
      X509_add_ext(x509.get(), extension, -1);
      X509_EXTENSION_free(extension);
    }
    X509_sign(x509.get(), pair.get(), EVP_sha256());
    certificate = pem([&](BIO *out) { PEM_write_bio_X509(out, x509.get()); });
    key = pem([&](BIO *out) { PEM_write_bio_PrivateKey(out, pair.get(), nullptr, nullptr, 0, nullptr, nullptr); });
  }

  void trust() const {
    QTemporaryFile file;
    if (!file.open() || file.write(certificate) < 0 || !file.flush()) qFatal("can't write the certificate");
    trustAuthority(file.fileName());
  }

 private:
  static QByteArray pem(const std::function<void(BIO *)> &write) {
    const std::unique_ptr<BIO, decltype(&BIO_free)> out(BIO_new(BIO_s_mem()), &BIO_free);
    write(out.get());
    char *data = nullptr;
    const long size = BIO_get_mem_data(out.get(), &data);
    return {data, qsizetype(size)};
  }
};

// A server that keeps what it got, and answers as the test says.
class TestServer : public QTcpServer {
 public:
  using Answer = std::function<void(QTcpSocket &client, const QByteArray &request)>;

  explicit TestServer(Answer answer, const TestCertificate *certificate = nullptr)
      : m_answer(std::move(answer)), m_certificate(certificate) {
    listen(QHostAddress::LocalHost);
  }

  QList<QByteArray> requests;  // head and body

  QUrl url(const QString &path = {}, const QString &host = "127.0.0.1") const {
    return QUrl(QStringLiteral("%1://%2:%3%4").arg(m_certificate ? "https" : "http", host).arg(serverPort()).arg(path));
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
    if (!m_certificate) return;
    client->setLocalCertificate(QSslCertificate(m_certificate->certificate));
    client->setPrivateKey(QSslKey(m_certificate->key, QSsl::Ec));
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
  const TestCertificate *m_certificate;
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

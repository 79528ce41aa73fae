#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <QSslCertificate>
#include <QSslConfiguration>
#include <QSslKey>
#include <QTemporaryFile>
#include <functional>
#include <memory>

#include "http_client.h"

// A certificate for 127.0.0.1 that signed itself. Who trusts it as an authority trusts the server that has it.
struct TestCertificate : QSslConfiguration {
  TestCertificate() : QSslConfiguration(defaultConfiguration()) {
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
    setLocalCertificate(QSslCertificate(pem([&](BIO *out) { PEM_write_bio_X509(out, x509.get()); })));
    setPrivateKey(QSslKey(
        pem([&](BIO *out) { PEM_write_bio_PrivateKey(out, pair.get(), nullptr, nullptr, 0, nullptr, nullptr); }),
        QSsl::Ec));
  }

  void trust() const {
    QTemporaryFile file;
    if (!file.open() || file.write(localCertificate().toPem()) < 0 || !file.flush())
      qFatal("can't write the certificate");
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

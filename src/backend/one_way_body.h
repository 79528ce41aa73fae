#pragma once

#include <QIODevice>

// The body of a request that must not be sent twice: it can be read only once. Qt repeats all others by itself when the
// server closes the connection without an answer.
class OneWayBody : public QIODevice {
 public:
  explicit OneWayBody(const QByteArray &bytes) : m_rest(bytes) { open(ReadOnly); }

  bool isSequential() const override { return true; }
  bool seek(qint64) override { return false; }
  qint64 bytesAvailable() const override { return m_rest.size() + QIODevice::bytesAvailable(); }

 protected:
  qint64 readData(char *data, qint64 maximum) override {
    const qint64 count = std::min<qint64>(maximum, m_rest.size());
    if (count == 0) return -1;
    std::copy_n(m_rest.constData(), count, data);
    m_rest.remove(0, count);
    return count;
  }
  qint64 writeData(const char *, qint64) override { return -1; }

 private:
  QByteArray m_rest;
};

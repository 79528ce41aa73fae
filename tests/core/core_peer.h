#pragma once

#include <QLocalSocket>
#include <QTemporaryDir>
#include <QtEndian>

#include "json.h"

// Stands for the core at the other end of the link.
class CorePeer : public QLocalSocket {
 public:
  explicit CorePeer(const QString &path) {
    connect(this, &QLocalSocket::readyRead, [this] {
      m_received += readAll();
      while (m_received.size() >= 4 && m_received.size() >= 4 + length()) {
        requests.append(parseJson(m_received.mid(4, length())));
        m_received.remove(0, 4 + length());
      }
    });
    connectToServer(path);
  }

  static QByteArray message(const QByteArray &content) {
    QByteArray length(4, 0);
    qToLittleEndian(quint32(content.size()), length.data());
    return length + content;
  }
  void say(const QByteArray &content) { write(message(content)); }

  QList<Json> requests;

 private:
  qsizetype length() const { return qFromLittleEndian<quint32>(m_received.constData()); }

  QByteArray m_received;
};

// A path of its own for each test's socket.
inline QString socketPath() {
  static const QTemporaryDir directory;
  static int count = 0;
  return directory.filePath(QString::number(++count));
}

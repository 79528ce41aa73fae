#include "ipc_server.h"

#include <QtEndian>
#include <stdexcept>

#include "app_log.h"
#include "peer_identity.h"

IpcServer::IpcServer(const QString &path) : m_path(path) {
  m_server.setSocketOptions(QLocalServer::UserAccessOption);
  connect(&m_server, &QLocalServer::newConnection, this, &IpcServer::welcome);
}

void IpcServer::listen() {
  close();
  if (!m_server.listen(m_path)) throw std::runtime_error("the core's socket: " + m_server.errorString().toStdString());
}

void IpcServer::close() {
  m_server.close();
  const auto connection = this->connection();
  drop();
  if (connection) emit disconnected(*connection);
}

void IpcServer::welcome() {
  while (QLocalSocket *const peer = m_server.nextPendingConnection()) {
    const PeerIdentity identity = peerIdentity(peer->socketDescriptor());
    if (!identity.isTrusted()) {
      appLog(QStringLiteral("Refused process %1 at the core's socket").arg(identity.processId), LogLevel::warning);
      peer->abort();
      peer->deleteLater();
      continue;
    }
    m_server.close();  // nobody else is expected, and no file is left if the program is killed
    m_peer.reset(peer);
    ++m_connections;
    appLog(QStringLiteral("IPC Connected: %1").arg(identity.processId));
    connect(peer, &QLocalSocket::readyRead, this, &IpcServer::read);
    connect(peer, &QLocalSocket::disconnected, this, [this] {
      appLog("IPC Disconnected");
      drop();
      emit disconnected(m_connections);
    });
    emit connected(m_connections);
    read();
  }
}

void IpcServer::read() {
  while (m_peer) {
    if (m_length == 0) {
      if (m_peer->bytesAvailable() < qint64(sizeof(m_length))) return;
      m_length = qFromLittleEndian<quint32>(m_peer->read(sizeof(m_length)).constData());
      if (m_length == 0 || m_length > largestMessage) {
        const QString error = QStringLiteral("IPC error: a message of %1 bytes").arg(m_length);
        drop();
        emit failed(error);
        return;
      }
    }
    if (m_peer->bytesAvailable() < m_length) return;
    emit received(m_peer->read(std::exchange(m_length, 0)));
  }
}

void IpcServer::send(const QByteArray &message) {
  if (!m_peer) return;
  QByteArray length(sizeof(quint32), Qt::Uninitialized);
  qToLittleEndian(quint32(message.size()), length.data());
  m_peer->write(length + message);
  m_peer->flush();  // now, not in a later turn of the event loop; the connection may end by it
}

void IpcServer::drop() {
  m_length = 0;
  if (!m_peer) return;
  m_peer->disconnect(this);
  m_peer->abort();
  m_peer.reset();
}

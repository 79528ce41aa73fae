#pragma once

#include <QLocalServer>
#include <QLocalSocket>
#include <optional>

// The program's end of the link to the core: a socket that nobody but this user reaches, and which is there only until
// the core has connected.
//
// Either way a message is its length, 32 bits in little-endian order, and then that many bytes.
class IpcServer : public QObject {
  Q_OBJECT
 public:
  static constexpr quint32 largestMessage = 64 * 1024 * 1024;

  explicit IpcServer(const QString &path);
  ~IpcServer() override { drop(); }

  QString path() const { return m_path; }

  // Waits for the next core; the former one is dropped. Throws std::runtime_error.
  void listen();
  void close();

  // The number of the present connection. It is never used again.
  std::optional<int> connection() const { return m_peer ? std::optional(m_connections) : std::nullopt; }

  void send(const QByteArray &message);

 signals:
  void connected(int connection);
  void disconnected(int connection);
  void received(const QByteArray &message);
  // The peer broke the rules of the link, which ended the connection.
  void failed(const QString &error);

 private:
  void welcome();
  void read();
  void drop();

  QString m_path;
  QLocalServer m_server;
  std::unique_ptr<QLocalSocket, QScopedPointerDeleteLater> m_peer;
  int m_connections = 0;
  quint32 m_length = 0;  // of the message whose length has arrived
};

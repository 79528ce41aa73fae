#pragma once

#include <QSslSocket>
#include <chrono>

#include "shared_result.h"

// A connection to one address, past any proxy. It then speaks to the server that bears a name there. All of it throws
// if it doesn't work within its time.
class EdgeConnection {
 public:
  EdgeConnection();

  // Gives the time that it took.
  QCoro::Task<std::chrono::microseconds> connect(QString address, int port, std::chrono::milliseconds limit);
  QCoro::Task<> encrypt(QString name);

  // Sends a request and hands over what comes, until no more is wanted, the server ends, or 4 s are over.
  using Take = std::function<bool(const QByteArray &piece)>;
  QCoro::Task<> exchange(QByteArray request, Take take);

 private:
  QCoro::Task<> waitFor(SharedResult<> event, std::chrono::milliseconds limit);

  QSslSocket m_socket;
};

#include "core_process.h"

#include <QDateTime>
#include <QDir>
#include <QStringDecoder>

#include "app_log.h"
#include "crypto.h"

static void logOutput(QProcess *process, auto arrived, auto read) {
  // One decoder for the whole stream, since a character may arrive in two pieces.
  const auto decoder = std::make_shared<QStringDecoder>(QStringDecoder::Utf8);
  QObject::connect(process, arrived, process, [=] {
    const QString text = decoder->decode((process->*read)());
    if (!text.isEmpty()) appLog(text, LogLevel::warning);
  });
}

QString newSessionToken() { return randomBytes(16).toHex(); }

QString newCoreSocketPath() { return "/tmp/TarsilSocket_" + newSessionToken() + ".sock"; }

void removeForgottenSockets() {
  const QDateTime minuteAgo = QDateTime::currentDateTime().addSecs(-60);
  for (const QFileInfo &socket : QDir("/tmp").entryInfoList({"TarsilSocket_*.sock"}, QDir::System))
    if (socket.lastModified() < minuteAgo) QFile::remove(socket.filePath());
}

std::shared_ptr<ChildProcess> startCore(const QString &executable, const QString &socketPath) {
  const auto core = std::make_shared<ChildProcess>(executable, QStringList{socketPath});
  QProcess *const process = core->operator->();
  logOutput(process, &QProcess::readyReadStandardOutput, &QProcess::readAllStandardOutput);
  logOutput(process, &QProcess::readyReadStandardError, &QProcess::readAllStandardError);
  return core;
}

QCoro::Task<> endCore(std::shared_ptr<ChildProcess> core, CoreProcessLimits limits) {
  if (co_await core->terminate(limits.end)) co_return;
  (*core)->kill();
  co_await core->terminate(limits.endAfterKill);
}

#include "toolkit_messages.h"

#include <QCoreApplication>

#include "app_log.h"

static QtMessageHandler printMessage;

static void log(const QString &line) {
  // The log's own view may be what warns, and would then do so for ever.
  static QString latest;
  if (std::exchange(latest, line) != line) appLog(line, LogLevel::warning);
}

// Any thread may come here, and at any moment.
static void takeMessage(QtMsgType type, const QMessageLogContext &context, const QString &message) {
  const bool isTrouble = type == QtWarningMsg || type == QtCriticalMsg;
  QCoreApplication *program = QCoreApplication::instance();
  if (!isTrouble || !program) return printMessage(type, context, message);
  // The toolkit's own web view warns of its types when the support chat is first opened.
  if (message.startsWith("QWebEngine") && message.contains("is neither a QObject")) return;
  const QString line = QStringLiteral("exception: %1 stack: %2:%3").arg(message, context.file).arg(context.line);
  QMetaObject::invokeMethod(
      program, [line] { log(line); }, Qt::QueuedConnection);
}

void followToolkitMessages() {
  if (!printMessage) printMessage = qInstallMessageHandler(&takeMessage);
}

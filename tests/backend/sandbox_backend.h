#pragma once

#include <QProcess>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>

#include "deployment.h"
#include "read_file.h"
#include "replace_file.h"

// The sandbox's backend, started for one test. It ends with it.
class SandboxBackend {
 public:
  SandboxBackend() {
    m_process.setProcessEnvironment([this] {
      auto environment = QProcessEnvironment::systemEnvironment();
      environment.insert("TARSIL_SANDBOX", m_directory.path());
      return environment;
    }());
    m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    m_process.start(QFINDTESTDATA("../../sandbox/backend/main.py"), {});
    if (!m_process.waitForReadyRead()) qFatal("the sandbox's backend doesn't start");
    deployment = readDeployment(m_directory.filePath("deployment.json"));
  }
  ~SandboxBackend() {
    m_process.kill();
    m_process.waitForFinished();
  }

  Deployment deployment;

  // What shall differ from its usual answers, as sandbox/backend/switches.py tells.
  void change(const Json &switches) const { replaceFile(m_directory.filePath("backend.json"), dumpJson(switches)); }

  // By which the account is known to the gateway.
  QString accountToken(const QString &email) const {
    return jsonToText(memory()["accounts"][email.toStdString()]["token"]);
  }
  // All that it keeps.
  Json memory() const { return parseJson(readFile(m_directory.filePath("backend-state.json")).value()); }

  // Of each request to the gateway its host and operation: "a issue_ticket".
  QStringList gatewayRequests() const {
    QStringList list;
    for (const Json &request : requests())
      if (request["path"] == "/api/v2/subscription/gateway")
        list.append(jsonToText(request["host"]) + u' ' + jsonToText(request["body"]["op"]));
    return list;
  }
  QList<Json> requests() const {
    QList<Json> list;
    for (const QByteArray &line : readFile(m_directory.filePath("backend-requests.jsonl")).value_or("").split('\n'))
      if (!line.isEmpty()) list.append(parseJson(line));
    return list;
  }

 private:
  QTemporaryDir m_directory;
  QProcess m_process;
};

// A host that is to refuse connections does so only after a moment.
inline bool isOpen(const QUrl &host) {
  QTcpSocket socket;
  socket.connectToHost(host.host(), host.port());
  return socket.waitForConnected();
}

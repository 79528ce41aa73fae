#pragma once

#include <QFloat16>
#include <QTemporaryDir>
#include <QTest>

#include "../foundation/result_of.h"
#include "app_state.h"
#include "core_api.h"
#include "read_file.h"
#include "replace_file.h"

// The program's way to the core, with the sandbox's core at its end.
class SandboxCore {
 public:
  SandboxCore() { qputenv("TARSIL_SANDBOX", QFile::encodeName(m_directory.path())); }
  ~SandboxCore() { resultOf(api.close()); }

  QString file(const QString &name) const { return m_directory.filePath(name); }

  // What it does other than usual; see sandbox/core/switches.py.
  void switchTo(const QByteArray &switches) const { replaceFile(file("core.json"), switches); }

  // The methods that it was called by, or the arguments of the last call of one.
  QStringList calls() const {
    QStringList methods;
    for (const Json &call : journal()) methods.append(jsonToText(call["method"]));
    return methods;
  }
  Json argumentsOf(const char *method) const {
    Json arguments;
    for (const Json &call : journal())
      if (call["method"] == method) arguments = call["arguments"];
    return arguments;
  }

 private:
  QTemporaryDir m_directory;

  QList<Json> journal() const {
    QList<Json> calls;
    for (const QByteArray &line : readFile(file("core-calls.jsonl")).value_or("").split('\n'))
      if (!line.isEmpty()) calls.append(parseJson(line));
    return calls;
  }

 public:
  const AppPaths paths{file("home")};
  IpcServer server{file("socket")};
  CoreProcessHost host{server, QFINDTESTDATA("../sandbox/core/TarsilCore")};
  CoreRpcClient client{server};
  CoreApi api{host, client, paths};
};

#pragma once

#include <QCoroTask>
#include <chrono>

#include "app_paths.h"
#include "json.h"
#include "records/profiles.h"

// The script threw something or gave no configuration. The text is that of the engine: "ERROR: …".
class OverrideScriptFailure : public std::runtime_error {
 public:
  explicit OverrideScriptFailure(const QString &message) : std::runtime_error(message.toStdString()) {}
};

// Runs the scripts in which users change a profile's configuration: `function main(config) { …; return config; }`.
// Each gets a process of its own, so that whatever it does, the program goes on.
class OverrideScripts {
 public:
  // The engine is the program TarsilScript.
  explicit OverrideScripts(const AppPaths &paths, QString engine = shippedProgram("TarsilScript"),
                           std::chrono::milliseconds limit = std::chrono::seconds(10));

  // Empty if its file is missing.
  QCoro::Task<QString> readOverrideScript(Script script) const;

  // Gives the configuration as the script returns it. Throws OverrideScriptFailure, and TimedOut when it takes too
  // long.
  QCoro::Task<Json> runOverrideScript(QString script, Json config) const;

 private:
  AppPaths m_paths;
  QString m_engine;
  std::chrono::milliseconds m_limit;
};

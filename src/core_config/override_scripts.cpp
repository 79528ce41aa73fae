#include "override_scripts.h"

#include <QCoreApplication>

#include "child_process.h"
#include "document_parts.h"
#include "read_file.h"
#include "time_limit.h"
#include "worker.h"

namespace {

QByteArray engineInput(const QString &script, Json &config) {
  expectProfile(config);
  madeMapIn(config, "proxy-providers");  // scripts count on it
  return "{\"script\":" + dumpJson(script) + ",\"config\":" + dumpJson(config) + '}';
}

// A script that returned nothing may have changed nothing.
Json resultOf(const QByteArray &output, Json config) {
  Json result = parseJson(output);
  if (result.is_null()) return config;
  if (!result.is_object()) throw OverrideScriptFailure("ERROR: the script's main gave no object");
  return result;
}

}  // namespace

OverrideScripts::OverrideScripts(const AppPaths &paths, QString engine, std::chrono::milliseconds limit)
    : m_paths(paths), m_engine(std::move(engine)), m_limit(limit) {}

QString OverrideScripts::besideThisProgram() { return QCoreApplication::applicationDirPath() + "/TarsilScript"; }

QCoro::Task<QString> OverrideScripts::readOverrideScript(Script script) const {
  const auto read = [path = m_paths.overrideScriptPath(script.id)] { return readFile(path).value_or(QByteArray()); };
  co_return QString::fromUtf8(co_await onWorker(read));
}

QCoro::Task<Json> OverrideScripts::runOverrideScript(QString script, Json config) const {
  const auto shared = std::make_shared<Json>(std::move(config));
  const auto write = [=] { return engineInput(script, *shared); };
  const QByteArray input = co_await onWorker(write);

  const ChildProcess engine(m_engine, {}, input);
  co_await engine.started();
  const QString tooLong = "the override script took too long";
  co_await withTimeLimit(engine.ended(), m_limit, tooLong);
  if (engine->exitStatus() != QProcess::NormalExit)
    throw OverrideScriptFailure("ERROR: the script brought its engine down");
  if (engine->exitCode() != 0) throw OverrideScriptFailure(QString::fromUtf8(engine->readAllStandardError()));

  const auto read = [=, output = engine->readAllStandardOutput()] { return resultOf(output, std::move(*shared)); };
  co_return co_await onWorker(read);
}

#include "override_scripts.h"

#include <QCoreApplication>
#include <unordered_set>

#include "child_process.h"
#include "document_parts.h"
#include "read_file.h"
#include "time_limit.h"
#include "worker.h"

namespace {

// What a script is given to change. JavaScript rounds whole numbers from 2^53 on, such as a password of digits alone,
// so they stand there as texts.
struct Given {
  Json config;
  std::unordered_set<std::string> numbersAsTexts;
};

void writeLargeNumbersAsTexts(Json &value, std::unordered_set<std::string> &texts) {
  if (value.is_structured())
    for (Json &part : value) writeLargeNumbersAsTexts(part, texts);
  else if (value.is_number_integer() && std::abs(value.get<double>()) >= 0x1p53)
    value = *texts.insert(value.dump()).first;
}

void restoreLargeNumbers(Json &value, const std::unordered_set<std::string> &texts) {
  if (value.is_structured())
    for (Json &part : value) restoreLargeNumbers(part, texts);
  else if (value.is_string() && texts.contains(value.get_ref<const std::string &>()))
    value = Json::parse(value.get_ref<const std::string &>());
}

QByteArray engineInput(const QString &script, Given &given) {
  expectProfile(given.config);
  madeMapIn(given.config, "proxy-providers");  // scripts count on it
  writeLargeNumbersAsTexts(given.config, given.numbersAsTexts);
  return "{\"script\":" + dumpJson(script) + ",\"config\":" + dumpJson(given.config) + '}';
}

Json resultOf(const QByteArray &output, Given &given) {
  Json result = parseJson(output);
  if (result.is_null()) result = std::move(given.config);  // a script that returned nothing may have changed nothing
  if (!result.is_object()) throw OverrideScriptFailure("ERROR: the script's main gave no object");
  if (!given.numbersAsTexts.empty()) restoreLargeNumbers(result, given.numbersAsTexts);
  return result;
}

}  // namespace

OverrideScripts::OverrideScripts(const AppPaths &paths, QString engine, std::chrono::milliseconds limit)
    : m_paths(paths), m_engine(std::move(engine)), m_limit(limit) {}

QCoro::Task<QString> OverrideScripts::readOverrideScript(Script script) const {
  const auto read = [path = m_paths.overrideScriptPath(script.id)] { return readFile(path).value_or(QByteArray()); };
  co_return QString::fromUtf8(co_await onWorker(read));
}

QCoro::Task<Json> OverrideScripts::runOverrideScript(QString script, Json config) const {
  const auto given = std::make_shared<Given>(std::move(config));
  const auto write = [=] { return engineInput(script, *given); };
  const QByteArray input = co_await onWorker(write);

  const ChildProcess engine(m_engine, {}, input);
  co_await engine.started();
  const QString tooLong = "the override script took too long";
  co_await withTimeLimit(engine.ended(), m_limit, tooLong);
  if (engine->exitStatus() != QProcess::NormalExit)
    throw OverrideScriptFailure("ERROR: the script brought its engine down");
  if (engine->exitCode() != 0) throw OverrideScriptFailure(QString::fromUtf8(engine->readAllStandardError()));

  const auto read = [=, output = engine->readAllStandardOutput()] { return resultOf(output, *given); };
  co_return co_await onWorker(read);
}

#include "validate_document.h"

#include <QTemporaryDir>

#include "core_api.h"
#include "replace_file.h"
#include "worker.h"

using namespace std::chrono_literals;

constexpr auto validationTime = 15s;

QCoro::Task<> validateDocument(const CoreApi &core, QByteArray document) {
  // To the core an empty file is a document too.
  if (document.trimmed().isEmpty()) throw std::runtime_error(qtTrId("subscriptionProfileUnavailable").toStdString());

  const QTemporaryDir folder;  // that nobody else can enter
  const QString path = folder.filePath("profile.yaml");
  co_await onWorker([=] { replaceFile(path, document); });
  const QString fault = co_await core.validateConfig(path, CoreCallTime::exactly(validationTime));
  if (!fault.isEmpty()) throw std::runtime_error(fault.toStdString());
}

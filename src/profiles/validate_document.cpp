#include "validate_document.h"

#include <QTemporaryDir>

#include "core_api.h"
#include "replace_file.h"
#include "worker.h"

using namespace std::chrono_literals;

constexpr auto validationTime = 15s;

// The core accepts it, and lets all traffic out directly.
static bool hasNodes(const Json &document) {
  const auto holdsAny = [&](const char *section) {
    const auto found = document.find(section);
    return found != document.end() && found->is_structured() && !found->empty();
  };
  return holdsAny("proxies") || holdsAny("proxy-providers");
}

QCoro::Task<> validateDocument(const CoreApi &core, QByteArray document) {
  const auto refuse = [] { throw RefusedDocument(qtTrId("subscriptionProfileUnavailable")); };
  if (document.trimmed().isEmpty()) refuse();  // to the core that is a document too

  const QTemporaryDir folder;  // that nobody else can enter
  const QString path = folder.filePath("profile.yaml");
  co_await onWorker([=] { replaceFile(path, document); });
  const QString fault = co_await core.validateConfig(path, CoreCallTime::exactly(validationTime));
  if (!fault.isEmpty()) throw RefusedDocument(fault);
  if (!hasNodes(co_await core.readConfig(path))) refuse();
}

#include "storage.h"

#include "event_log.h"
#include "time_limit.h"

static QCoro::Task<> pendingWrites(Storage &storage) {
  co_await storage.database.pendingWrites();
  co_await storage.secrets.pendingWrites();
  co_await EventLog::shared().pendingWrite();
}

QCoro::Task<> Storage::finishWrites(std::chrono::milliseconds limit) {
  co_await outcomeOf(withTimeLimit(pendingWrites(*this), limit));
}

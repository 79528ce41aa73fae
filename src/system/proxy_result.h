#pragma once

#include "command_runner.h"
#include "json.h"

// How an operation on the system proxy ended. It goes to the event log, and as a short code to the user.
struct SystemProxyOperationResult {
  bool success = false;
  QString operation;  // start, stop or inspect
  QString stage;      // the step that decided
  std::optional<int> systemError = {};
  QString connectionName = {};  // the network service
  std::optional<bool> readbackEnabled = {};
  std::optional<bool> readbackAutomaticProxyEnabled = {};
  QString readbackServer = {};   // 127.0.0.1:17980
  bool usesOtherServer = false;  // somebody else's proxy is switched on
  bool isUntouched = false;      // the program has changed nothing of the service yet
  bool isOverruled = false;      // it is set, but the system goes by another proxy
  bool fallbackUsed = false;
  bool writeSkipped = false;      // nothing had to be changed
  bool restoreAbandoned = false;  // somebody else had changed something, which stays
  bool pendingCleanup = false;    // the rest waits until its network service is there again
  QString message = {};
  std::optional<CommandOutcome> failedCommand = {};
};

Json eventFields(const SystemProxyOperationResult &result);

// M-PROXY-04 and the like.
QString diagnosticCode(const SystemProxyOperationResult &result);

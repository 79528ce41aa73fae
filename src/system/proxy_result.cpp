#include "proxy_result.h"

#include "network_tools.h"

namespace {

void addCommand(Json &fields, const CommandOutcome &outcome) {
  const auto add = [&](const char *key, const QString &text, qsizetype maximum = 1024) {
    if (const QString shown = text.trimmed().left(maximum); !shown.isEmpty()) fields[key] = shown;
  };
  add("command", commandText(outcome), 512);
  if (const auto &result = outcome.result) {
    fields["command_exit_code"] = result->exitCode;
    add("command_stdout", result->standardOutput);
    add("command_stderr", result->standardError);
  }
  if (const auto &failure = outcome.startFailure) {
    add("command_spawn_error", QStringLiteral("ProcessException: ") + failure->what());
    fields["command_spawn_error_code"] = failure->osError;
  }
  if (outcome.timedOut) fields["command_timed_out"] = true;
}

int codeNumber(const QString &stage) {
  static const QHash<QString, int> numbers{{"invalid_arguments", 1}, {"local_port_unavailable", 2},
                                           {"apply_default", 3},     {"readback", 4},
                                           {"readback_mismatch", 4}, {"restore", 10},
                                           {"snapshot", 11}};
  return numbers.value(stage, 9);
}

}  // namespace

Json eventFields(const SystemProxyOperationResult &result) {
  Json fields{{"success", result.success},
              {"operation", result.operation},
              {"stage", result.stage},
              {"diagnostic_code", diagnosticCode(result)},
              {"platform", "macos"}};
  const auto addText = [&](const char *key, const QString &text) {
    if (!text.isEmpty()) fields[key] = text;
  };
  const auto addIfSet = [&](const char *key, bool value) {
    if (value) fields[key] = true;
  };
  if (result.systemError) fields["system_error"] = *result.systemError;
  addText("connection_name", result.connectionName);
  if (result.readbackEnabled) fields["readback_enabled"] = *result.readbackEnabled;
  if (result.readbackAutomaticProxyEnabled)
    fields["readback_automatic_proxy_enabled"] = *result.readbackAutomaticProxyEnabled;
  addText("readback_server", result.readbackServer);
  fields["fallback_used"] = result.fallbackUsed;
  addIfSet("write_skipped", result.writeSkipped);
  addIfSet("restore_abandoned", result.restoreAbandoned);
  addIfSet("pending_cleanup", result.pendingCleanup);
  addText("message", result.message);
  if (result.failedCommand) addCommand(fields, *result.failedCommand);
  return fields;
}

QString diagnosticCode(const SystemProxyOperationResult &result) {
  if (result.success) return "M-PROXY-OK";
  return QStringLiteral("M-PROXY-%1").arg(codeNumber(result.stage), 2, 10, QChar('0'));
}

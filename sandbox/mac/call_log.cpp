/*
 * Appends a call of a simulated tool as one line of JSON, with the time in seconds since 1970 and
 * null for a missing exit code.
 */
#include "call_log.h"

#include <chrono>
#include <fstream>
#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;

void writeDown(const Call &call, std::optional<int> exit) {
  const std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
  const Json line = {
      {"time", now.count()}, {"tool", call.tool}, {"arguments", call.arguments}, {"exit", exit ? Json(*exit) : Json()}};
  // Bytes that aren't UTF-8 are replaced, as dump() would otherwise throw.
  const std::string text = line.dump(-1, ' ', false, Json::error_handler_t::replace) + "\n";
  std::ofstream(macDirectory() / "mac-calls.jsonl", std::ios::app) << text;
}

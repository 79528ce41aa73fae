// The command-line tools of a Mac, in small: one program, linked under each tool's name. It answers from one state
// file, which a person can read and change, and writes down each call.

#include <chrono>
#include <iostream>
#include <thread>

#include "call_log.h"
#include "faults.h"
#include "osascript.h"

namespace {

constexpr int unusable = 78;  // no tool's own exit code, so that a mistake in the sandbox isn't taken for an answer

const std::map<std::string, Answer (*)(Mac &, const Call &)> simpleTools{
    {"chmod", tools::chmod},       {"chown", tools::chown},
    {"ipconfig", tools::ipconfig}, {"lsof", tools::lsof},
    {"open", tools::open},         {"networksetup", tools::networksetup},
    {"plutil", tools::plutil},     {"ps", tools::ps},
    {"route", tools::route},       {"scutil", tools::scutil},
    {"security", tools::security}, {"stat", tools::stat},
    {"sw_vers", tools::swVers}};

// The longest beginning of the command line that has an answer in the state: the last one, since they are sorted.
PresetAnswer presetFor(const Call &call, const Mac &mac) {
  std::string line = call.tool + " ";
  for (const std::string &argument : call.arguments) line += argument + " ";
  PresetAnswer preset;
  for (const auto &[beginning, answer] : mac.answers)
    if (line.starts_with(beginning + " ")) preset = answer;
  return preset;
}

Answer answerTo(const Call &call);

Answer run(const Call &call) {
  Answer answer;
  try {
    answer = answerTo(call);
  } catch (const std::exception &error) {
    answer = {unusable, "", std::string(error.what()) + "\n"};
  }
  writeDown(call, answer.exit);
  return answer;
}

// Each change then costs the user a prompt of its own.
bool asksByItself(const Call &call, const Mac &mac) {
  const bool writes = call.tool == "networksetup" && !call.arguments.empty() && call.arguments[0].starts_with("-set");
  return writes && mac.asksForEach && !mac.administrator && !call.asRoot;
}

Answer answerTo(const Call &given) {
  Call call = given;
  const Mac now = readMac();
  std::this_thread::sleep_for(std::chrono::milliseconds(now.delay));
  const PresetAnswer preset = presetFor(call, now);
  if (preset.wait > 0) {
    writeDown(call, {});
    std::this_thread::sleep_for(std::chrono::milliseconds(preset.wait));
  }
  if (preset.exit || preset.out || preset.err)
    return {preset.exit.value_or(0), preset.out.value_or(""), preset.err.value_or("")};
  if (call.tool == "osascript") return osascript(call, run);

  if (asksByItself(call, now)) call.asRoot = userGrants(call);
  const auto tool = simpleTools.find(call.tool);
  if (tool == simpleTools.end()) return {127, "", "this Mac has no " + call.tool + "\n"};
  Answer answer;
  changeMac([&](Mac &mac) { answer = tool->second(mac, call); });
  return answer;
}

// Ends at "quit", since the one who asks may leave the input open.
std::string commandsFromInput() {
  std::string commands;
  for (std::string line; std::getline(std::cin, line) && line != "quit";) commands += line + "\n";
  return commands;
}

}  // namespace

Answer notSimulated(const Call &call) {
  std::string line = call.tool;
  for (const std::string &argument : call.arguments) line += " " + argument;
  return {unusable, "", "the simulated Mac can't do this: " + line + "\n"};
}

int main(int count, char **texts) {
  if (!std::getenv("TARSIL_SANDBOX")) {
    std::cerr << "TARSIL_SANDBOX doesn't name the directory of a simulated Mac\n";
    return unusable;
  }
  const std::filesystem::path path = texts[0];
  Call call{path.filename(), {texts + 1, texts + count}};
  if (call.tool == "scutil" && call.arguments.empty()) call.input = commandsFromInput();
  const bool mayFail = path.parent_path().filename() == "faulty";
  const Answer answer = mayFail ? runWithFault(call, run) : run(call);
  std::cout << answer.out;
  std::cerr << answer.err;
  return answer.exit;
}

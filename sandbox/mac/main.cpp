// The command-line tools of a Mac, in small: one program, linked under each tool's name. It answers from one state
// file, which a person can read and change, and writes down each call.

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <thread>

using Json = nlohmann::ordered_json;
using Arguments = std::vector<std::string>;

// "slow" holds the tools that don't answer, each with the seconds that it takes.
const Json freshMac = {{"version", "14.5"}, {"build", "23F79"}, {"slow", Json::object()}};

int swVers(const Json &mac, const Arguments &arguments) {
  const std::map<std::string, std::string> answers{
      {"-productName", "macOS"}, {"-productVersion", mac["version"]}, {"-buildVersion", mac["build"]}};
  if (arguments.size() != 1 || !answers.contains(arguments[0])) {
    std::cerr << "Usage: sw_vers [-productName|-productVersion|-buildVersion]\n";
    return 1;
  }
  std::cout << answers.at(arguments[0]) << "\n";
  return 0;
}

const std::map<std::string, std::function<int(const Json &, const Arguments &)>> tools{{"sw_vers", swVers}};

int main(int count, char **texts) {
  const std::filesystem::path directory = std::getenv("TARSIL_SANDBOX") ? std::getenv("TARSIL_SANDBOX") : ".";
  const std::string name = std::filesystem::path(texts[0]).filename();
  const Arguments arguments(texts + 1, texts + count);

  const auto tool = tools.find(name);
  if (tool == tools.end()) {
    std::cerr << "this Mac has no " << name << "\n";
    return 127;
  }
  Json mac = freshMac;
  if (std::ifstream file(directory / "mac.json"); file) mac.update(Json::parse(file));
  std::this_thread::sleep_for(std::chrono::duration<double>(mac["slow"].value(name, 0.0)));
  const int exit = tool->second(mac, arguments);

  const auto now = std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
  const Json call = {{"time", now}, {"tool", name}, {"arguments", arguments}, {"exit", exit}};
  std::ofstream(directory / "mac-calls.jsonl", std::ios::app) << call.dump() + "\n";
  return exit;
}

#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// What the simulated Mac knows, as it stands in "mac.json".

struct ProxyServer {
  bool on = false;
  std::string server;
  int port = 0;
  std::optional<std::string> user;  // who has to give a password there
  std::optional<std::string> password;
  bool operator==(const ProxyServer &) const = default;
};

struct AutomaticProxy {
  bool on = false;
  std::string url;
  bool operator==(const AutomaticProxy &) const = default;
};

struct NetworkService {
  std::string name;
  std::string id;
  std::string port;  // the kind of hardware, such as Wi-Fi
  std::string device;
  bool enabled = true;
  bool up = false;
  ProxyServer web;
  ProxyServer secure;
  ProxyServer socks;
  AutomaticProxy pac;
  bool discovery = false;
  std::vector<std::string> bypass;
  std::vector<std::string> dns;
  std::string ssid;
  std::optional<std::string> translated;  // what networksetup calls it, if that is another name
  bool operator==(const NetworkService &) const = default;
};

// Stands in for what a tool would say. With nothing but "wait", the tool's own answer comes later.
struct PresetAnswer {
  std::optional<int> exit;
  std::optional<std::string> out;
  std::optional<std::string> err;
  int wait = 0;  // milliseconds
  bool operator==(const PresetAnswer &) const = default;
};

struct Mac {
  std::string version = "14.5";
  std::string currentSet = "/Sets/5C1D7B0E-52B7-4B0C-9E6B-1F3A8E2D4C61";
  std::vector<NetworkService> services;
  std::map<std::string, std::map<std::string, std::string>> keychain;  // service, name, value
  bool administrator = true;             // may the user write network settings without a password?
  bool asksForEach = false;              // if not, networksetup itself asks for one, each time
  std::string prompt = "grant";          // what the user does when asked for a password: grant, cancel or hang
  std::vector<std::string> ownedByRoot;  // files of root:admin without the set-user-id bit
  std::vector<std::string> privileged;   // files of root:admin with it
  bool discoveryUnreadable = false;
  int delay = 0;                                // milliseconds that each tool takes
  std::map<std::string, PresetAnswer> answers;  // by how the command line begins, such as "networksetup -getwebproxy"
  bool operator==(const Mac &) const = default;
};

// The one that carries the default route; null without a network.
const NetworkService *primaryService(const Mac &mac);

// The directory that holds this Mac's files.
std::filesystem::path macDirectory();

Mac readMac();
// No other call comes between reading and writing. The lock is that of the directory, so that
// `flock DIRECTORY COMMAND` lets a person take part.
void changeMac(const std::function<void(Mac &)> &change);

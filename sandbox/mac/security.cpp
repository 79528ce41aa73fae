#include <algorithm>

#include "tools.h"

namespace {

bool isPrintable(const std::string &text) {
  return std::ranges::all_of(text, [](char letter) { return letter >= ' ' && letter <= '~'; });
}

std::string hexOf(const std::string &text, const char *digits) {
  std::string hex;
  for (const unsigned char byte : text) hex += {digits[byte / 16], digits[byte % 16]};
  return hex;
}

// A text that isn't plain comes as hexadecimal digits, with a readable form behind them.
std::string quoted(const std::string &text) {
  if (isPrintable(text)) return "\"" + text + "\"";
  std::string readable;
  for (const unsigned char byte : text) {
    const bool plain = byte >= ' ' && byte <= '~' && byte != '\\';
    readable += plain ? std::string(1, byte)
                      : std::string{'\\', char('0' + byte / 64), char('0' + byte / 8 % 8), char('0' + byte % 8)};
  }
  return "0x" + hexOf(text, "0123456789ABCDEF") + "  \"" + readable + "\"";
}

std::string entryText(const std::string &service, const std::string &name) {
  return "keychain: \"/Users/user/Library/Keychains/login.keychain-db\"\nversion: 512\nclass: \"genp\"\nattributes:\n"
         "    0x00000007 <blob>=" +
         quoted(service) + "\n    \"acct\"<blob>=" + quoted(name) + "\n    \"svce\"<blob>=" + quoted(service) + "\n";
}

}  // namespace

Answer tools::security(Mac &mac, const Call &call) {
  const std::vector<std::string> &arguments = call.arguments;
  if (arguments == std::vector<std::string>{"dump-keychain"}) {
    Answer answer;
    for (const auto &[service, entries] : mac.keychain)
      for (const auto &[name, value] : entries) answer.out += entryText(service, name);
    return answer;
  }

  const bool asksForOne = arguments.size() == 6 && arguments[0] == "find-generic-password" && arguments[1] == "-s" &&
                          arguments[3] == "-a" && (arguments[5] == "-g" || arguments[5] == "-w");
  if (!asksForOne) return notSimulated(call);
  const std::string &service = arguments[2], &name = arguments[4];
  if (!mac.keychain.contains(service) || !mac.keychain.at(service).contains(name))
    return {44, "", "security: SecKeychainSearchCopyNext: The specified item could not be found in the keychain.\n"};

  const std::string &value = mac.keychain.at(service).at(name);
  if (arguments[5] == "-g") return {0, entryText(service, name), "password: " + quoted(value) + "\n"};
  return {0, (isPrintable(value) ? value : hexOf(value, "0123456789abcdef")) + "\n"};
}

#pragma once

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

#include "command_runner.h"
#include "json.h"
#include "read_file.h"
#include "replace_file.h"

// A Mac of its own for a test, on which one call of a tool can go wrong.
class SimulatedMac {
 public:
  explicit SimulatedMac(const Json &services) {
    qputenv("TARSIL_SANDBOX", QFile::encodeName(m_directory.path()));
    QDir(m_directory.path()).mkdir("mac");
    QDir(m_directory.path()).mkdir("faulty");
    const QString mac = QCoreApplication::applicationDirPath() + "/../sandbox/mac";
    for (const char *tool :
         {"ipconfig", "lsof", "networksetup", "osascript", "plutil", "route", "scutil", "security", "stat"}) {
      QFile::link(mac, path("mac/") + tool);
      QFile::link(mac, path("faulty/") + tool);
    }
    setFault(0, "none");
    put("mac.json", "{}");
    write({{"version", "14.5"}, {"currentSet", "/Sets/8A2C0000-0000-4000-8000-000000000000"}, {"services", services}});
  }

  QString path(const QString &name) const { return m_directory.filePath(name); }
  CommandRunner tools() const { return CommandRunner(path("mac")); }
  CommandRunner faultyTools() const { return CommandRunner(path("faulty")); }

  Json read() const { return parseJson(readFile(path("mac.json")).value()); }
  void write(const Json &state) const {
    change([&](Json &present) { present = state; });
  }
  // As another program would, and not while a tool is at it.
  void change(const std::function<void(Json &state)> &change) const {
    const int directory = open(qPrintable(m_directory.path()), O_RDONLY);
    const auto unlock = qScopeGuard([=] { close(directory); });
    flock(directory, LOCK_EX);
    Json state = read();
    change(state);
    put("mac.json", dumpJson(state));
  }

  // The call that goes wrong, counted from 1, and how: see the simulated Mac's own faults.h.
  void setFault(int call, const QByteArray &how) const {
    put("calls", "");
    put("fault", QByteArray::number(call) + ' ' + how + '\n');
  }
  int callsSinceFaultWasSet() const { return int(QFileInfo(path("calls")).size()); }

  int callsOf(const QByteArray &tool) const {
    return readFile(path("mac-calls.jsonl")).value_or(QByteArray()).count("\"tool\":\"" + tool + '"');
  }

 private:
  // Like replaceFile, but nothing here has to outlive a power cut, and waiting for the disk takes most of the time.
  void put(const QString &name, const QByteArray &bytes) const {
    QFile file(path(name + ".unfinished"));
    const bool written = file.open(QFile::WriteOnly) && file.write(bytes) == bytes.size();
    file.close();
    if (!written || std::rename(qPrintable(file.fileName()), qPrintable(path(name))) != 0)
      throw std::runtime_error("can't write " + name.toStdString());
  }

  QTemporaryDir m_directory;
};

inline Json macService(const char *name, int number, const Json &changes = Json::object()) {
  const std::string digit = std::to_string(number);
  const Json noServer{{"on", false}, {"server", ""}, {"port", 0}};
  Json service{{"name", name},
               {"id", "1F5E0000-0000-4000-8000-00000000000" + digit},
               {"port", number == 0 ? "Wi-Fi" : "Ethernet"},
               {"device", "en" + digit},
               {"enabled", true},
               {"up", true},
               {"web", noServer},
               {"secure", noServer},
               {"socks", noServer},
               {"pac", {{"on", false}, {"url", ""}}},
               {"discovery", false},
               {"bypass", Json::array()},
               {"dns", Json::array()},
               {"ssid", ""}};
  service.update(changes);
  return service;
}

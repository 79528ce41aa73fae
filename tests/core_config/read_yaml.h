#pragma once

#include <QProcess>
#include <QTest>

#include "json.h"

// Lets a Python program read YAML texts. One process reads all of them.
inline Json readWith(const char *program, const QByteArrayList &texts) {
  Json list = Json::array();
  for (const QByteArray &text : texts) list.push_back(text.toStdString());
  QProcess reader;
  reader.start(QFINDTESTDATA(program), QStringList());
  reader.write(dumpJson(list));
  reader.closeWriteChannel();
  if (!reader.waitForFinished(100'000) || reader.exitCode() != 0)
    throw std::runtime_error("can't read YAML: " + reader.readAllStandardError().toStdString());
  return parseJson(reader.readAllStandardOutput());
}

// What the texts hold.
inline Json readYaml(const QByteArrayList &texts) { return readWith("core_config/read_yaml.py", texts); }

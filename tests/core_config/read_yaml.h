#pragma once

#include <QProcess>
#include <QTest>

#include "json.h"

// What Python's reader finds in YAML texts. One process reads all of them.
inline Json readYaml(const QByteArrayList &texts) {
  Json list = Json::array();
  for (const QByteArray &text : texts) list.push_back(text.toStdString());
  QProcess reader;
  reader.start(QFINDTESTDATA("core_config/read_yaml.py"), QStringList());
  reader.write(dumpJson(list));
  reader.closeWriteChannel();
  if (!reader.waitForFinished(100'000) || reader.exitCode() != 0)
    throw std::runtime_error("can't read YAML: " + reader.readAllStandardError().toStdString());
  return parseJson(reader.readAllStandardOutput());
}

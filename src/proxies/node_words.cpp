/*
 * Parses the bundled word file at each call and returns one section.
 */
#include "node_words.h"

#include <QFile>

Json nodeWords(const char *section) {
  QFile file(":/Tarsil/Proxies/node_words.json");
  file.open(QFile::ReadOnly);
  return parseJson(file.readAll()).at(section);
}

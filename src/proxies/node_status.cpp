/*
 * Matches the core's names for nodes with the nodes that the backend lists, and reads from a
 * listed node whether it is online. ServerNodeList keeps two indexes of places in m_nodes, by
 * exact name and by normalised key. A lookup turns to the key only if no node has the exact name.
 */
#include "node_status.h"

QVariant onlineForView(XboardNodeDisplayStatus status) {
  return status == XboardNodeDisplayStatus::unknown ? QVariant() : status == XboardNodeDisplayStatus::online;
}

QString normalisedNodeKey(const QString &name) {
  static const QString separators = "-_·|｜";
  QString key;
  for (const uint character : name.toLower().toUcs4()) {
    const bool isFlagLetter = character >= 0x1F1E6 && character <= 0x1F1FF;
    // A QChar holds 16 bits, so larger characters must be ruled out before the conversion.
    const bool isSeparator = character < 0x10000 && separators.contains(QChar(character));
    if (!isFlagLetter && !isSeparator && !QChar::isSpace(character)) key += QChar::fromUcs4(character);
  }
  return key;
}

ServerNodeList::ServerNodeList(QList<ServerNode> nodes) : m_nodes(std::move(nodes)) {
  for (qsizetype i = 0; i < m_nodes.size(); ++i) {
    m_byName[m_nodes[i].name].append(i);
    // A name of nothing but flags and separators has an empty key; indexed, all such nodes would
    // match one another.
    if (const QString key = normalisedNodeKey(m_nodes[i].name); !key.isEmpty()) m_byKey[key].append(i);
  }
}

QList<qsizetype> ServerNodeList::placesOf(const QString &name) const {
  const auto exact = m_byName.constFind(name);
  return exact == m_byName.cend() ? m_byKey.value(normalisedNodeKey(name)) : *exact;
}

const ServerNode *ServerNodeList::findServerNodeForProxy(const QString &name) const {
  const QList<qsizetype> places = placesOf(name);
  return places.isEmpty() ? nullptr : &m_nodes[places[0]];
}

static XboardNodeDisplayStatus statusOf(const Json &isOnline) {
  // Strings are trimmed and lowered, so " True " counts as online, while null, 2 or "yes" stays
  // unknown.
  const QString text = isOnline.is_string() ? jsonToText(isOnline).trimmed().toLower() : QString();
  if (isOnline == true || isOnline == 1 || text == "1" || text == "true") return XboardNodeDisplayStatus::online;
  if (isOnline == false || isOnline == 0 || text == "0" || text == "false") return XboardNodeDisplayStatus::offline;
  return XboardNodeDisplayStatus::unknown;
}

XboardNodeDisplayStatus ServerNodeList::resolveNodeOnlineStatus(const QString &name) const {
  const QList<qsizetype> places = name.trimmed().isEmpty() ? QList<qsizetype>() : placesOf(name);
  // Stricter than findServerNodeForProxy(), which takes the first of several.
  if (places.size() != 1) return XboardNodeDisplayStatus::unknown;
  const Json &entry = m_nodes[places[0]].raw.value;
  return entry.is_object() ? statusOf(entry.value("is_online", Json())) : XboardNodeDisplayStatus::unknown;
}

#include "named_rows.h"

constexpr int nameRole = Qt::UserRole;

void NamedRows::setNames(const QStringList &names) {
  const QStringList former = m_names;
  const int before = int(former.size()), now = int(names.size());
  if (now < before) {
    beginRemoveRows({}, now, before - 1);
    m_names = names;
    endRemoveRows();
  } else if (now > before) {
    beginInsertRows({}, before, now - 1);
    m_names = names;
    endInsertRows();
  }
  m_names = names;
  refresh();
  if (names != former) emit renamed(former);
}

void NamedRows::refresh() {
  if (!m_names.isEmpty()) emit dataChanged(index(0), index(int(m_names.size()) - 1));
}

QVariant NamedRows::data(const QModelIndex &index, int role) const {
  const QString &row = m_names[index.row()];
  return role == nameRole ? row : m_roles[role - nameRole - 1].read(row);
}

QString NamedRows::textAt(int row) const {
  const QModelIndex place = index(row);
  return place.isValid() ? place.data(roleNames().key("text")).toString() : QString();
}

QHash<int, QByteArray> NamedRows::roleNames() const {
  QHash<int, QByteArray> names{{nameRole, "name"}};
  for (const Role &role : m_roles) names.insert(nameRole + int(names.size()), role.name);
  return names;
}

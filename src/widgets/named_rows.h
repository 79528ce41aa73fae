#pragma once

#include <QAbstractListModel>
#include <functional>

// The rows of a list by their names. What else a row shows is asked for when it comes into view, so a list of thousands
// costs no more than its visible part; and a change of the names never resets the view.
class NamedRows : public QAbstractListModel {
 public:
  struct Role {
    QByteArray name;
    std::function<QVariant(const QString &row)> read;
  };
  explicit NamedRows(QList<Role> roles) : m_roles(std::move(roles)) {}  // besides "name"

  const QStringList &names() const { return m_names; }
  void setNames(const QStringList &names);
  void refresh();  // what the rows show may have changed

  int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_names.size()); }
  QVariant data(const QModelIndex &index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 private:
  const QList<Role> m_roles;
  QStringList m_names;
};

#pragma once

#include <QAbstractListModel>
#include <QQmlEngine>
#include <functional>

// The rows of a list by their names. What else a row shows is asked for when it comes into view, so a list of thousands
// costs no more than its visible part; and a change of the names never resets the view.
class NamedRows : public QAbstractListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
 public:
  struct Role {
    QByteArray name;
    std::function<QVariant(const QString &row)> read;
  };
  explicit NamedRows(QList<Role> roles) : m_roles(std::move(roles)) {}  // besides "name"

  const QStringList &names() const { return m_names; }
  void setNames(const QStringList &names);
  Q_INVOKABLE int indexOf(const QString &name) const { return int(m_names.indexOf(name)); }
  Q_INVOKABLE QString nameAt(int row) const { return m_names.value(row); }
  Q_INVOKABLE QString textAt(int row) const;  // of the role "text"
  void refresh();                             // what the rows show may have changed

  int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_names.size()); }
  QVariant data(const QModelIndex &index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 signals:
  void renamed(const QStringList &former);  // a row shows another entry than before

 private:
  const QList<Role> m_roles;
  QStringList m_names;
};

#pragma once

#include <QAbstractListModel>
#include <functional>

// The rows of a list that grows at its end and loses its oldest, of which only those are shown that fit a search. A
// view hears what came and went, and keeps its place. Each row is one value of QML, `entry`.
template <class Record>
class RecordList : public QAbstractListModel {
 public:
  using Matches = std::function<bool(const Record &)>;

  explicit RecordList(std::function<QVariantMap(const Record &)> describe) : m_describe(std::move(describe)) {}

  const Record &at(int row) const { return m_shown[row]; }

  // Takes over the list as it is now.
  void update(const QList<Record> &records) {
    const qsizetype gone = countOfGone(m_records, records);
    removeOldest(int(std::count_if(m_records.cbegin(), m_records.cbegin() + gone, m_matches)));
    append(matching(records.mid(m_records.size() - gone)));
    m_records = records;
  }

  void search(Matches matches) {
    beginResetModel();
    m_matches = std::move(matches);
    m_shown = matching(m_records);
    endResetModel();
  }

  // What the rows tell has aged.
  void describeAnew() {
    if (!m_shown.isEmpty()) emit dataChanged(index(0), index(int(m_shown.size()) - 1));
  }

  int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_shown.size()); }
  QVariant data(const QModelIndex &index, int) const override { return m_describe(m_shown[index.row()]); }
  QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "entry"}}; }

 private:
  // How many of the former records the list has lost: what is left of them is its beginning.
  static qsizetype countOfGone(const QList<Record> &former, const QList<Record> &records) {
    for (qsizetype gone = std::max<qsizetype>(0, former.size() - records.size()); gone < former.size(); ++gone)
      if (std::equal(former.begin() + gone, former.end(), records.begin())) return gone;
    return former.size();
  }

  QList<Record> matching(const QList<Record> &records) const {
    QList<Record> found;
    std::copy_if(records.begin(), records.end(), std::back_inserter(found), m_matches);
    return found;
  }

  void removeOldest(int count) {
    if (count == 0) return;
    beginRemoveRows({}, 0, count - 1);
    m_shown.remove(0, count);
    endRemoveRows();
  }

  void append(const QList<Record> &records) {
    if (records.isEmpty()) return;
    beginInsertRows({}, int(m_shown.size()), int(m_shown.size() + records.size()) - 1);
    m_shown += records;
    endInsertRows();
  }

  const std::function<QVariantMap(const Record &)> m_describe;
  Matches m_matches = [](const Record &) { return true; };
  QList<Record> m_records;
  QList<Record> m_shown;
};

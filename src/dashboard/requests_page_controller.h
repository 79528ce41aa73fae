#pragma once

#include <QTimer>

#include "list_page_controller.h"
#include "live_state.h"
#include "record_list.h"

// The connections that the core has reported.
class RequestsPageController : public ListPageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")

 public:
  explicit RequestsPageController(const Provider<BoundedList<TrackerInfo>> &requests);

  QAbstractItemModel *rows() override { return &m_rows; }

  // All that is known of a connection: { label, value } in order. Its chain is told by the row itself.
  Q_INVOKABLE QVariantList detailsOf(int row) const;

  // "Just now" isn't true for long, nor in another language.
  void describeAnew();

 protected:
  void update() override { m_rows.update(m_requests.read().items()); }
  void search() override;

 private:
  const Provider<BoundedList<TrackerInfo>> &m_requests;
  RecordList<TrackerInfo> m_rows;
  QTimer m_ageing;
};

// Whether a connection has all keywords among its chain and process, and the query somewhere.
bool matchesSearch(const TrackerInfo &connection, const QString &query, const QStringList &keywords);

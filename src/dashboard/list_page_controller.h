#pragma once

#include <QAbstractItemModel>
#include <QQmlEngine>

#include "keyed_timers.h"
#include "provider.h"

// A page with a list that grows by itself: what its user searches for, and the rows that he sees.
class ListPageController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // The list stands still while nobody sees it.
  Q_PROPERTY(bool shown READ shown WRITE setShown NOTIFY changed)
  Q_PROPERTY(QString query READ query WRITE setQuery NOTIFY changed)
  Q_PROPERTY(QStringList keywords READ keywords WRITE setKeywords NOTIFY changed)
  Q_PROPERTY(QAbstractItemModel *rows READ rows CONSTANT)

 public:
  // However fast the list grows, the view changes only three times a second.
  explicit ListPageController(const AnyProvider &source);

  bool shown() const { return m_shown; }
  void setShown(bool shown);
  const QString &query() const { return m_query; }
  void setQuery(const QString &query);
  const QStringList &keywords() const { return m_keywords; }
  void setKeywords(const QStringList &keywords);
  virtual QAbstractItemModel *rows() = 0;

 signals:
  void changed();

 protected:
  virtual void update() = 0;
  virtual void search() = 0;

 private:
  bool m_shown = false;
  QString m_query;
  QStringList m_keywords;
  Throttler<> m_updates;
};

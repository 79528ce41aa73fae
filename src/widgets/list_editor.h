#pragma once

#include <QStringListModel>

#include "dialogs.h"
#include "waiting.h"

// What is edited on a ListEditorPage.
struct EditedList {
  QString title;  // the text's id
  // Different texts.
  QStringList items;
  int maximumLength = 2048;
  // What is wrong with a value, beside being there already.
  TextCheck::ErrorOf check;
  // Takes the list after each change: who goes to another page and quits has left nothing behind.
  std::function<void(const QStringList &items)> store;
};

// Lets the user edit a list on a page of its own.
void editList(ViewRequests &pages, Dialogs &dialogs, EditedList list);

// What ListEditorPage shows and does.
class ListEditor : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  Q_PROPERTY(QString title READ title CONSTANT FINAL)
  Q_PROPERTY(QAbstractItemModel *rows READ rows CONSTANT FINAL)
  Q_PROPERTY(QStringList items READ items NOTIFY changed FINAL)
  // Differs from the list that the page was opened with.
  Q_PROPERTY(bool edited READ isEdited NOTIFY changed FINAL)
  Q_PROPERTY(QStringList selection READ selection NOTIFY changed FINAL)

 public:
  ListEditor(Dialogs &dialogs, EditedList list);

  QString title() const { return m_list.title; }
  QAbstractItemModel *rows() { return &m_rows; }
  QStringList items() const { return m_rows.stringList(); }
  bool isEdited() const { return items() != m_list.items; }
  QStringList selection() const { return m_selection; }

  Q_INVOKABLE void add() { detach(askForNew()); }
  Q_INVOKABLE void edit(const QString &item) { detach(askForOther(item)); }
  // `to` is the place that the row has afterwards.
  Q_INVOKABLE void move(int from, int to);
  Q_INVOKABLE void reset() { detach(askForReset()); }

  Q_INVOKABLE void toggle(const QString &item);
  // Selects none if all are selected.
  Q_INVOKABLE void toggleAll();
  Q_INVOKABLE void clearSelection();
  Q_INVOKABLE void deleteSelected();

 signals:
  void changed();

 private:
  void storeChange();
  QCoro::Task<> askForNew();
  QCoro::Task<> askForOther(QString item);
  QCoro::Task<> askForReset();
  QCoro::Task<std::optional<QString>> ask(QString title, QString value);

  Dialogs &m_dialogs;
  const EditedList m_list;
  QStringList m_stored;
  QStringListModel m_rows;
  QStringList m_selection;
  StillWanted m_work;
};

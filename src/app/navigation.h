#pragma once

#include <QQmlEngine>

#include "live_state.h"

struct AppState;
class ToastHost;
class ViewRequests;

// A page as the program has built it: its view by module and file, and the properties that the view requires.
struct Page {
  PageLabel label;
  QString view;
  QVariantMap properties;
  // By which C++ opens further pages above this one.
  ViewRequests *requests = nullptr;
};

// The pages that one can go to, and the one that is shown. C++ shows another one by setting `currentPageLabelProvider`.
class Navigation : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Each has `name`, `view`, `properties`, `requests`, and `kept` if it stays as it is while others are shown.
  Q_PROPERTY(QVariantList pages READ pages CONSTANT FINAL)
  // An entry for each page that is offered: `name`, `icon`, and the ids of its `text`, of its `description` and of what
  // is `news` there while it is marked. Those with a description stand behind "More".
  Q_PROPERTY(QVariantList entries READ entries NOTIFY entriesChanged FINAL)
  Q_PROPERTY(QString current READ current NOTIFY currentChanged FINAL)
  // The names of those where something new waits.
  Q_PROPERTY(QStringList marked READ marked NOTIFY markedChanged FINAL)
  // Whether pages slide in where there is room for one alone.
  Q_PROPERTY(bool animated READ isAnimated NOTIFY animatedChanged FINAL)

 public:
  Navigation(AppState &state, ToastHost &toasts, const QList<Page> &pages);

  QVariantList pages() const;
  QVariantList entries() const;
  QString current() const;
  bool isAnimated() const;

  Q_INVOKABLE void open(const QString &name);
  bool offers(PageLabel label) const;

  QStringList marked() const { return m_marked; }
  void setMarked(PageLabel label, bool marked);

 signals:
  void entriesChanged();
  void currentChanged();
  void markedChanged();
  void animatedChanged();
  // What the pages show belongs to another mode of the program: they are made anew.
  void outdated();

 private:
  void stayOnAPage(PageLabel previous, PageLabel next);

  AppState &m_state;
  ToastHost &m_toasts;
  const QList<Page> m_pages;
  QStringList m_marked;
};

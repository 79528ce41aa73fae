#pragma once

#include <QQmlEngine>

#include "announcement.h"
#include "services.h"
#include "waiting.h"

// Announcements that are being read, one at a time.
class AnnouncementCenter : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(int index READ index NOTIFY changed)
  Q_PROPERTY(int count READ count CONSTANT)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString time READ time NOTIFY changed)
  Q_PROPERTY(QString content READ content NOTIFY changed)      // HTML
  Q_PROPERTY(QString beginning READ beginning NOTIFY changed)  // its words, as much as is good to hear at once
  Q_PROPERTY(QUrl picture READ picture NOTIFY changed)
  Q_PROPERTY(QUrl base READ base CONSTANT)                    // from where addresses in the content count
  Q_PROPERTY(bool silent READ isSilent NOTIFY silentChanged)  // none of them comes by itself today

 public:
  // Keeps whether they are to be silent. May fail.
  using Silence = std::function<QCoro::Task<>(bool silent)>;

  AnnouncementCenter(const QList<Announcement> &announcements, const QUrl &base, const Services &services, bool silent,
                     Silence silence);

  int index() const { return m_index; }
  int count() const { return m_announcements.size(); }
  QString title() const { return shown().title; }
  QString time() const;
  QString content() const { return shown().content; }
  QString beginning() const;
  QUrl picture() const { return shown().imageUrl; }
  QUrl base() const { return m_base; }
  bool isSilent() const { return m_isSilent; }

  Q_INVOKABLE void step(int by);
  Q_INVOKABLE void openLink(const QUrl &address);
  Q_INVOKABLE void setSilent(bool silent);

 signals:
  void changed();
  void silentChanged();

 private:
  const Announcement &shown() const { return m_announcements[m_index]; }
  void showSilent(bool silent);
  QCoro::Task<> keepSilent(bool silent);
  QCoro::Task<> openInBrowser(QString address);

  const QList<Announcement> m_announcements;
  const QUrl m_base;
  const Services m_services;
  const Silence m_silence;
  int m_index = 0;
  bool m_isSilent;
  Existence m_exists;
};

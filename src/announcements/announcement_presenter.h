#pragma once

#include <QPointer>
#include <QSet>

#include "announcement_center.h"
#include "announcement_repository.h"
#include "busy_mark.h"
#include "services.h"

class ViewRequest;

// Shows what the operator has announced: all of it to who asks for it, and by itself what he wants to be seen. That
// comes once a day, while somebody uses the window and nothing else lies over the page, or as soon as that is so.
class AnnouncementPresenter : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool opening READ isOpening NOTIFY openingChanged)

 public:
  AnnouncementPresenter(const Services &services, XboardApiClient &api, Clock clock);

  // For the button in the headers.
  Q_INVOKABLE void open();
  bool isOpening() const { return m_opening; }

  // Looks for what is to be seen, now or as soon as it may.
  void requestCheck();

 signals:
  void openingChanged();

 private:
  bool canAsk() const;
  void startAnew();
  void follow();
  Wanted beginLoad();
  bool isLoading() const { return m_load && m_load(); }
  QCoro::Task<> check();
  QCoro::Task<> showAll();
  void show(const QList<Announcement> &announcements);

  QString account() const;
  QString today() const;
  QString silenceKey() const;
  bool isSilentToday() const;
  QString keyOf(const Announcement &announcement) const { return today() + account() + announcement.version; }

  const Services m_services;
  const Clock m_clock;
  AnnouncementRepository m_repository;
  bool m_isDue = false;
  bool m_maySurprise = false;
  QSet<QString> m_seen;  // each version once a day and account
  StillWanted m_loads;
  Wanted m_load;  // the present one
  BusyMark m_opening{[this] { emit openingChanged(); }};
  std::unique_ptr<AnnouncementCenter> m_center;
  QPointer<ViewRequest> m_open;
};

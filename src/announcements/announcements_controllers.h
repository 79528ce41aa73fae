#pragma once

#include <QQmlEngine>
#include <memory>

#include "clock.h"

class AccountControllers;
class AnnouncementPresenter;
class BackendControllers;
struct Services;
class SiteMessageController;

// What the operator has to say.
class AnnouncementsControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("announcement_presenter.h")
  Q_MOC_INCLUDE("site_message_controller.h")
  Q_PROPERTY(AnnouncementPresenter *announcements READ announcements CONSTANT)
  Q_PROPERTY(SiteMessageController *messages READ messages CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  AnnouncementsControllers(const Services &services, BackendControllers &backend, AccountControllers &account,
                           Clock now = &std::chrono::system_clock::now);
  ~AnnouncementsControllers() override;

  AnnouncementPresenter *announcements() const;
  SiteMessageController *messages() const;
};

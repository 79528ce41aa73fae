#pragma once

#include <QQmlEngine>
#include <memory>

#include "support_chat_cache.h"

class BackendControllers;
class TicketSyncController;

// Help from people: the chat, and the tickets.
class SupportControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("ticket_sync_controller.h")
  Q_PROPERTY(SupportChatCache *chat READ chat CONSTANT)
  Q_PROPERTY(TicketSyncController *tickets READ tickets CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  SupportControllers(const Services &services, BackendControllers &backend, const Deployment &deployment,
                     SupportChatCache::Surroundings surroundings);
  ~SupportControllers() override;

  SupportChatCache *chat() const;
  TicketSyncController *tickets() const;
};

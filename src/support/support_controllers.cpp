#include "support_controllers.h"

#include "backend_controllers.h"
#include "ticket_sync_controller.h"

// Each is made of those before it.
struct SupportControllers::Parts {
  Parts(const Services &services, BackendControllers &backend, const Deployment &deployment,
        SupportChatCache::Surroundings surroundings)
      : chat(services, deployment.support, std::move(surroundings)),
        ticketApi(backend.api),
        tickets(services, ticketApi) {}

  SupportChatCache chat;
  TicketSyncApi ticketApi;
  TicketSyncController tickets;
};

SupportControllers::SupportControllers(const Services &services, BackendControllers &backend,
                                       const Deployment &deployment, SupportChatCache::Surroundings surroundings)
    : m_parts(std::make_unique<Parts>(services, backend, deployment, std::move(surroundings))) {}

SupportControllers::~SupportControllers() = default;

SupportChatCache *SupportControllers::chat() const { return &m_parts->chat; }
TicketSyncController *SupportControllers::tickets() const { return &m_parts->tickets; }

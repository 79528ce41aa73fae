#include "update_controllers.h"

#include <QCoreApplication>

#include "app_update_controller.h"
#include "app_update_download_controller.h"
#include "backend_controllers.h"
#include "command_runner.h"

// Each is made of those before it.
struct UpdateControllers::Parts {
  Parts(const Services &services, BackendControllers &backend, const Deployment &deployment, CommandRunner system)
      : system(std::move(system)),
        service(backend.requests, backend.config, deployment),
        files(backend.connected, currentUpdatePackageKey(deployment), QDir::tempPath(),
              [this](QString file) { return openWithSystem(file); }),
        download(files, services.dialogs),
        check(services, service, download, QCoreApplication::applicationVersion()) {}

  QCoro::Task<bool> openWithSystem(QString file) {
    const CommandOutcome opened = co_await system.runAll({{"/usr/bin/open", file}});
    co_return opened.ok;
  }

  const CommandRunner system;
  AppUpdateService service;
  AppUpdateDownloadService files;
  AppUpdateDownloadController download;
  AppUpdateController check;
};

UpdateControllers::UpdateControllers(const Services &services, BackendControllers &backend,
                                     const Deployment &deployment, const CommandRunner &system)
    : m_parts(std::make_unique<Parts>(services, backend, deployment, system)) {}

UpdateControllers::~UpdateControllers() = default;

void UpdateControllers::begin() {
  m_parts->files.removeLeftovers();
  detach(m_parts->check.check());
}

void UpdateControllers::discardDownload() { m_parts->files.discard(); }

AppUpdateController *UpdateControllers::check() const { return &m_parts->check; }
AppUpdateDownloadController *UpdateControllers::download() const { return &m_parts->download; }

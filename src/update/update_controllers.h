#pragma once

#include <QCoroTask>
#include <QQmlEngine>
#include <memory>

class AppUpdateController;
class AppUpdateDownloadController;
class BackendControllers;
class CommandRunner;
struct Deployment;
struct Services;

// New versions of the program.
class UpdateControllers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_MOC_INCLUDE("app_update_controller.h")
  Q_MOC_INCLUDE("app_update_download_controller.h")
  Q_PROPERTY(AppUpdateController *check READ check CONSTANT)
  Q_PROPERTY(AppUpdateDownloadController *download READ download CONSTANT)

  struct Parts;
  const std::unique_ptr<Parts> m_parts;

 public:
  UpdateControllers(const Services &services, BackendControllers &backend, const Deployment &deployment,
                    const CommandRunner &system);
  ~UpdateControllers() override;

  // Looks for a new version, and removes what former runs have left of others.
  void begin();
  // Before the program ends: takes away a package that nobody has installed.
  void discardDownload();

  AppUpdateController *check() const;
  AppUpdateDownloadController *download() const;
};

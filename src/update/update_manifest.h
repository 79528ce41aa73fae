#pragma once

#include "deployment.h"

// What the operator offers as the latest program for this computer.
struct UpdatePackageInfo {
  QString packageKey;
  QString version;
  QUrl downloadUrl;
  QString releaseNotesHtml;  // empty if there are none
  QString title;             // the same
  QString sha256;            // as the manifest has it

  bool operator==(const UpdatePackageInfo &) const = default;
  // A title that was reworded doesn't make another package.
  bool isSamePackage(const UpdatePackageInfo &other) const;
};

// Names operating system and processor of this build: "macos-arm64".
QString currentUpdatePackageKey(const Deployment &deployment);

// Where the manifest can be had: the address in the remote configuration and, if that is one of those that the program
// knows itself, also the others. Empty without an address.
QList<QUrl> updateManifestSources(const Json &remoteConfig, const QStringList &builtIn);

// Opens the operator's manifest, and gives the package of this key. None if there is none. Throws FormatError, also if
// the manifest isn't signed.
std::optional<UpdatePackageInfo> readUpdateManifest(const QByteArray &body, const Deployment::Backend &keys,
                                                    const QUrl &source, const QString &packageKey);

#include "update_manifest.h"

#include <QSysInfo>

#include "app_version.h"
#include "config_envelope.h"

bool UpdatePackageInfo::isSamePackage(const UpdatePackageInfo &other) const {
  return packageKey == other.packageKey && version == other.version && downloadUrl == other.downloadUrl &&
         sha256 == other.sha256;
}

QString currentUpdatePackageKey(const Deployment &deployment) {
#ifdef Q_OS_MACOS
  Q_UNUSED(deployment)
  return QSysInfo::buildCpuArchitecture() == "arm64" ? "macos-arm64" : "macos-x64";
#else
  return deployment.update.packageKey;
#endif
}

static bool isSecure(const QUrl &address) {
  return address.isValid() && address.scheme() == "https" && !address.host().isEmpty();
}

// Blank texts and other values are none.
static QString textIn(const Json &object, const char *key) {
  const Json value = object.value(key, Json());
  return value.is_string() ? jsonToText(value).trimmed() : QString();
}

QList<QUrl> updateManifestSources(const Json &remoteConfig, const QStringList &builtIn) {
  if (!remoteConfig.is_object()) return {};
  const QString text = textIn(remoteConfig, "UpdateUrl");
  if (!isSecure(QUrl(text))) return {};
  QStringList sources{text};
  if (builtIn.contains(text)) sources += builtIn;
  sources.removeDuplicates();
  return QUrl::fromStringList(sources);
}

static QString requiredText(const Json &entry, const char *key) {
  const QString text = textIn(entry, key);
  if (text.isEmpty()) throw FormatError(QStringLiteral("Missing ") + key);
  return text;
}

static bool isUpdateManifest(const Json &manifest, const QString &authentication) {
  if (!manifest.is_object()) return false;
  const Json version = manifest.value("schemaVersion", Json());
  return textIn(manifest, "Authentication") == authentication && textIn(manifest, "format") == "tarsil-update" &&
         version.is_number_integer() && version == 1;
}

static std::optional<UpdatePackageInfo> parseUpdateManifest(const Json &manifest, const QString &authentication,
                                                            const QUrl &source, const QString &packageKey) {
  if (!isUpdateManifest(manifest, authentication)) throw FormatError("Invalid update manifest");
  const Json packages = manifest.value("packages", Json());
  if (!packages.is_object()) throw FormatError("Update packages are missing");
  const Json entry = packages.value(packageKey.toStdString(), Json());
  if (!entry.is_object() || entry.value("enabled", Json()) != true) return {};

  UpdatePackageInfo package{.packageKey = packageKey,
                            .version = requiredText(entry, "version"),
                            .releaseNotesHtml = textIn(entry, "releaseNotesHtml"),
                            .title = textIn(entry, "title"),
                            .sha256 = textIn(entry, "sha256")};
  if (!isValidAppVersion(package.version)) throw FormatError("Invalid update version");
  const QUrl address(requiredText(entry, "downloadUrl"));
  if (!address.isValid()) throw FormatError("Invalid update download URL");
  package.downloadUrl = source.resolved(address);
  if (!isSecure(package.downloadUrl)) throw FormatError("Update download URL must use HTTPS");
  return package;
}

std::optional<UpdatePackageInfo> readUpdateManifest(const QByteArray &body, const Deployment::Backend &keys,
                                                    const QUrl &source, const QString &packageKey) {
  const Json envelope = parseJson(body);
  if (!envelope.is_object() || envelope.value("format", Json()) != "tarsil-config")
    throw FormatError("Unsigned update manifest rejected");
  return parseUpdateManifest(openRemoteConfigEnvelope(body, keys), keys.authentication, source, packageKey);
}

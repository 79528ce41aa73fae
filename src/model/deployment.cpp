#include "deployment.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

PlainFields Deployment::Backend::fields() {
  static const auto list = plainFields(Field{"configSources", &Backend::configSources}.required(),
                                       Field{"contentKey", &Backend::contentKey}.required(),
                                       Field{"verificationKey", &Backend::verificationKey}.required(),
                                       Field{"authentication", &Backend::authentication}.required(),
                                       Field{"gatewayLabel", &Backend::gatewayLabel}.required());
  return list;
}

PlainFields Deployment::System::fields() {
  static const auto list = plainFields(
      Field{"fallbackDns", &System::fallbackDns}.required(), Field{"legacySecretService", &System::legacySecretService},
      Field{"toolsDirectory", &System::toolsDirectory}, Field{"caFile", &System::caFile});
  return list;
}

PlainFields Deployment::IpService::fields() {
  static const auto list =
      plainFields(Field{"address", &IpService::address}.required(), Field{"reader", &IpService::reader}.required());
  return list;
}

PlainFields Deployment::Cloudflare::fields() {
  static const auto list = plainFields(Field{"speedTest", &Cloudflare::speedTest}.required(),
                                       Field{"ranges", &Cloudflare::ranges}.required());
  return list;
}

PlainFields Deployment::StreamingService::fields() {
  static const auto list =
      plainFields(Field{"address", &StreamingService::address}.required(), Field{"domain", &StreamingService::domain});
  return list;
}

PlainFields Deployment::Tools::fields() {
  static const auto list =
      plainFields(Field{"connectivityChecks", &Tools::connectivityChecks}.required(),
                  Field{"youtube", &Tools::youtube}.required(), Field{"ipServices", &Tools::ipServices}.required(),
                  Field{"cloudflare", &Tools::cloudflare}.required(), Field{"streaming", &Tools::streaming}.required(),
                  Field{"speedTests", &Tools::speedTests}.required(), Field{"apps", &Tools::apps}.required());
  return list;
}

PlainFields Deployment::Store::fields() {
  static const auto list = plainFields(Field{"api", &Store::api}.required(), Field{"web", &Store::web}.required(),
                                       Field{"payTypes", &Store::payTypes}.required());
  return list;
}

PlainFields Deployment::Support::fields() {
  static const auto list =
      plainFields(Field{"host", &Support::host}.required(), Field{"websiteId", &Support::websiteId}.required());
  return list;
}

PlainFields Deployment::Update::fields() {
  static const auto list =
      plainFields(Field{"manifests", &Update::manifests}.required(), Field{"packageKey", &Update::packageKey});
  return list;
}

PlainFields Deployment::fields() {
  static const auto list =
      plainFields(Field{"backend", &Deployment::backend}.required(),
                  Field{"settings", &Deployment::settings}.required(), Field{"system", &Deployment::system}.required(),
                  Field{"tools", &Deployment::tools}.required(), Field{"store", &Deployment::store}.required(),
                  Field{"support", &Deployment::support}, Field{"update", &Deployment::update}.required());
  return list;
}

static Json parseWithComments(const QByteArray &text) {
  try {
    return Json::parse(text.begin(), text.end(), nullptr, true, true);
  } catch (const Json::exception &error) {
    throw FormatError(QString::fromUtf8(error.what()));
  }
}

static void expectEveryStreamingPlatform(const Deployment &deployment) {
  for (const StreamingPlatform platform : valuesOf<StreamingPlatform>())
    if (!deployment.tools.streaming.contains(platform))
      throw FormatError(QStringLiteral("tools.streaming.%1: A value must be provided").arg(textOf(platform)));
}

Deployment readDeployment(const QString &path) {
  QFile file(path);
  if (!file.open(QIODevice::ReadOnly)) throw FormatError(path + QStringLiteral(": ") + file.errorString());

  Deployment deployment;
  try {
    deployment = fromJson<Deployment>(parseWithComments(file.readAll()));
  } catch (const FormatError &error) {
    const QString place = error.place().isEmpty() ? path : error.place();
    throw FormatError(place + QStringLiteral(": ") + QString::fromUtf8(error.what()));
  }
  expectEveryStreamingPlatform(deployment);

  const QDir folder = QFileInfo(path).absoluteDir();
  for (QString *relative : {&deployment.system.toolsDirectory, &deployment.system.caFile})
    if (!relative->isEmpty()) *relative = QDir::cleanPath(folder.absoluteFilePath(*relative));
  return deployment;
}

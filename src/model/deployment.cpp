#include "deployment.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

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

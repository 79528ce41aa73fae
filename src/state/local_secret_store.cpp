#include "local_secret_store.h"

#include <QDateTime>
#include <QDir>
#include <system_error>

#include "account_keys.h"
#include "crypto.h"
#include "json.h"
#include "private_folder.h"
#include "read_file.h"
#include "replace_file.h"

namespace {

void openDirectory(const QString &directory) {
  if (!makePrivateFolder(directory))
    throw std::system_error(errno, std::generic_category(),
                            "Unable to protect local secret storage: " + directory.toStdString());
}

QByteArray masterKey(const QString &directory) {
  const QString path = directory + "/.master-key";
  if (const auto text = readFile(path)) {
    const QByteArray key = fromBase64(text->trimmed());
    if (key.size() != 32) throw FormatError("Invalid local secret master key length");
    return key;
  }
  const QByteArray key = randomBytes(32);
  replaceFile(path, key.toBase64(QByteArray::Base64UrlEncoding));
  return key;
}

// What a damaged key sealed can't be read any more. Both are set aside, or nothing could be kept from now on.
QByteArray masterKeyForWriting(const QString &directory) {
  try {
    return masterKey(directory);
  } catch (const FormatError &) {
  }
  const QString place = directory + ".damaged-" + QString::number(QDateTime::currentMSecsSinceEpoch());
  errno = 0;
  if (!QDir().rename(directory, place))
    throw std::system_error(errno, std::generic_category(), "can't set aside " + directory.toStdString());
  openDirectory(directory);
  return masterKey(directory);
}

// The name stands neither in the file's name nor in the file.
QString fileOf(const QString &directory, const QString &name) { return directory + u'/' + sha256Hex(name) + ".secret"; }

SealedBox splitBox(const QByteArray &data) {
  if (data.size() < nonceSize + tagSize) throw std::invalid_argument("Less than minimum length (12 + 16)");
  return {.nonce = data.first(nonceSize),
          .cipherText = data.sliced(nonceSize, data.size() - nonceSize - tagSize),
          .tag = data.last(tagSize)};
}

std::optional<QString> readSecret(const QString &directory, const QString &name) {
  openDirectory(directory);
  const auto stored = readFile(fileOf(directory, name));
  if (!stored) return {};
  const SealedBox box = splitBox(fromBase64(stored->trimmed()));
  const QByteArray value = openBox(masterKey(directory), box, name.toUtf8());
  if (!value.isValidUtf8()) throw FormatError("the secret is no text");
  return QString::fromUtf8(value);
}

void writeSecret(const QString &directory, const QString &name, const QString &value) {
  openDirectory(directory);
  const SealedBox box = sealBox(masterKeyForWriting(directory), value.toUtf8(), name.toUtf8());
  const QByteArray data = box.nonce + box.cipherText + box.tag;
  replaceFile(fileOf(directory, name), data.toBase64(QByteArray::Base64UrlEncoding));
}

void removeSecret(const QString &directory, const QString &name) {
  openDirectory(directory);
  QFile file(fileOf(directory, name));
  errno = 0;
  if (file.exists() && !file.remove())
    throw std::system_error(errno, std::generic_category(), "can't remove " + file.fileName().toStdString());
}

}  // namespace

LocalSecretStore::LocalSecretStore(const AppPaths &paths)
    : m_directory(paths.homeDirectoryPath() + "/.secure-storage") {
  m_worker.setMaxThreadCount(1);
}

QCoro::Task<std::optional<QString>> LocalSecretStore::read(QString name) {
  const auto job = [directory = m_directory, name] { return readSecret(directory, name); };
  return onWorker(job, &m_worker);
}

QCoro::Task<> LocalSecretStore::write(QString name, QString value) {
  const auto job = [=, directory = m_directory] { writeSecret(directory, name, value); };
  return onWorker(job, &m_worker);
}

QCoro::Task<> LocalSecretStore::remove(QString name) {
  const auto job = [directory = m_directory, name] { removeSecret(directory, name); };
  return onWorker(job, &m_worker);
}

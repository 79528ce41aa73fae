#include "profile_file.h"

#include <QTemporaryDir>
#include <cstdio>
#include <filesystem>

#include "core_api.h"
#include "read_file.h"
#include "replace_file.h"
#include "worker.h"

using namespace std::chrono_literals;

constexpr auto validationTime = 15s;

QCoro::Task<> validateDocument(const CoreApi &core, QByteArray document) {
  // To the core an empty file is a document too.
  if (document.trimmed().isEmpty()) throw std::runtime_error(qtTrId("subscriptionProfileUnavailable").toStdString());

  const QTemporaryDir folder;  // that nobody else can enter
  const QString path = folder.filePath("profile.yaml");
  co_await onWorker([=] { replaceFile(path, document); });
  const QString fault = co_await core.validateConfig(path, CoreCallTime::exactly(validationTime));
  if (!fault.isEmpty()) throw std::runtime_error(fault.toStdString());
}

ReplacedFile::ReplacedFile(QString path, QByteArray document)
    : m_path(std::move(path)), m_former(m_path + ".former"), m_document(std::move(document)) {}

ReplacedFile::~ReplacedFile() { QFile::remove(m_former); }

void ReplacedFile::write() const {
  QFile::remove(m_former);  // of a program that was killed
  if (QFile::exists(m_path)) std::filesystem::create_hard_link(m_path.toStdString(), m_former.toStdString());
  replaceFile(m_path, m_document);
}

void ReplacedFile::putBack() const {
  if (readFile(m_path) != m_document) return;
  const bool hasFormer = QFile::exists(m_former);
  const QByteArray path = QFile::encodeName(m_path);
  const bool isBack =
      hasFormer ? std::rename(QFile::encodeName(m_former).constData(), path.constData()) == 0 : QFile::remove(m_path);
  if (!isBack) throw std::system_error(errno, std::generic_category(), "can't put back " + m_path.toStdString());
}

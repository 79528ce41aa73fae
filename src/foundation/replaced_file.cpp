#include "replaced_file.h"

#include <cstdio>
#include <filesystem>

#include "read_file.h"
#include "replace_file.h"

ReplacedFile::ReplacedFile(QString path, QByteArray content)
    : m_path(std::move(path)), m_former(m_path + ".former"), m_content(std::move(content)) {}

ReplacedFile::~ReplacedFile() { QFile::remove(m_former); }

void ReplacedFile::write() const {
  QFile::remove(m_former);  // of a program that was killed
  if (QFile::exists(m_path)) {
    const std::string from = m_path.toStdString(), to = m_former.toStdString();
    std::error_code refusal;
    std::filesystem::create_hard_link(from, to, refusal);
    if (refusal) std::filesystem::copy_file(from, to);  // not every disk has links
  }
  replaceFile(m_path, m_content);
}

void ReplacedFile::putBack() const {
  if (readFile(m_path) != m_content) return;
  const bool hasFormer = QFile::exists(m_former);
  const QByteArray path = QFile::encodeName(m_path);
  const bool isBack =
      hasFormer ? std::rename(QFile::encodeName(m_former).constData(), path.constData()) == 0 : QFile::remove(m_path);
  if (!isBack) throw std::system_error(errno, std::generic_category(), "can't put back " + m_path.toStdString());
}

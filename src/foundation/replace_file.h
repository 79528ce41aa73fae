#pragma once

#include <QFile>

inline constexpr QFile::Permissions onlyForOwner = QFile::ReadOwner | QFile::WriteOwner;

// Writes a file whole or not at all, so that whatever happens either the old or the new content stands there. Folders
// that are missing are made. Throws std::system_error with the system's error number, as ENOSPC for a full disk.
void replaceFile(const QString &path, const QByteArray &bytes, QFile::Permissions mode = onlyForOwner);

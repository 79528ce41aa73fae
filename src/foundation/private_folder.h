#pragma once

#include <QString>

// Makes a folder that only the user can enter, or closes one that is there to all others. Answers false when the system
// refuses it; `errno` then says why.
bool makePrivateFolder(const QString &path);

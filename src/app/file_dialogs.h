#pragma once

#include <QCoroTask>
#include <optional>

// Asks where a file is to be saved. None if the user thinks better of it.
QCoro::Task<std::optional<QString>> chooseSavePath(QString suggestedName, QString directory);

// Asks for files that are there. None if the user thinks better of it.
QCoro::Task<QStringList> chooseFiles(bool several);

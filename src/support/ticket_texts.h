#pragma once

#include <QString>

// How tickets are described, in the user's language.

QString ticketStateText(bool isClosed, bool isReplied);
QString ticketTimeText(qint64 seconds);  // "2026-03-05 08:09"; empty if there is none

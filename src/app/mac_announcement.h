#pragma once

#include <QString>

// Has a Mac's screen reader say what appears away from the keyboard. Qt tells it nothing of that before 6.8.
void announceOnMac(const QString &text);

#pragma once

#include <QAccessible>

// What a screen reader is told of controls, for QAccessible::installFactory. Qt 6.4 tells their kind by their
// class alone, and not whether they are disabled. Of a password's field it tells the password, but no name.
QAccessibleInterface *spokenControl(const QString &className, QObject *object);

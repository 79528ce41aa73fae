#pragma once

#include <QAccessible>

// What a screen reader is told of controls, for QAccessible::installFactory. Qt 6.4 tells their kind only by their
// class, not whether they are disabled, no name of a password's field, but the password.
QAccessibleInterface *spokenControl(const QString &className, QObject *object);

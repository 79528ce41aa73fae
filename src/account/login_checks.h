#pragma once

#include <QString>

// What is wrong with what was typed, as the id of a text; empty if nothing is.

// `missing` is what is told of an empty one.
QString faultOfEmail(const QString &email, const QString &missing);
QString faultOfNewPassword(const QString &password, const QString &missing);

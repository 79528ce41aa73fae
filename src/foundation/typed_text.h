#pragma once

#include <QString>

// What people type and paste, as programs read it.

// Programs ask for "例子.测试" by its ASCII form. Wildcards stay, and so does what is no name.
QString asciiDomain(const QString &domain);

// Of a code or a sum, which may have them inside, too.
QString withoutBlanks(const QString &text);

#pragma once

#include <QString>

// What people type and paste, as programs read it.

// Programs ask for "例子.测试" by its ASCII form. Wildcards stay, and so does what is no name.
QString asciiDomain(const QString &domain);

// Whether a search finds a text, in whatever case. Chinese and Japanese input methods write figures, letters and blanks
// in wide forms, too.
bool isFoundBy(const QString &query, const QString &text);

// Of a code or a sum, which may have them inside, too.
QString withoutBlanks(const QString &text);

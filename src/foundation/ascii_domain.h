#pragma once

#include <QString>

// Programs ask for "例子.测试" by its ASCII form. Wildcards stay, and so does what is no name.
QString asciiDomain(const QString &domain);

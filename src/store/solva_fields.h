#pragma once

#include "json.h"

// How all records of the partner's store are checked. What has another form than agreed is refused with a FormatError,
// never guessed or repaired.

// Of an object's member; empty if it is absent.
QString readSolvaText(const Json &object, const char *key, int longest);
// One that is neither absent nor blank.
QString readSolvaName(const Json &object, const char *key, int longest);
bool readSolvaFlag(const Json &object, const char *key);

// They may come as texts, too.
qint64 readSolvaInteger(const Json &value, qint64 highest);
qint64 readSolvaCents(const Json &value, qint64 highest);

// What names an option of the catalogue.
QString checkSolvaId(const QString &id);

// Where the partner's services for numbers are less strict: any plain value as a text, without blanks around it.
QString trimmedTextOf(const Json &value);
// The first of the members that there is.
QString trimmedTextIn(const Json &object, std::initializer_list<const char *> keys);
qint64 parseMerchantAmountCents(const Json &value);
// As the partner knows his customers, without capital letters.
QString normalizeMerchantEmail(const QString &text);

// IP services have rules of their own: texts lose the blanks around them, and nothing in them is a control character.
QString readProxyText(const Json &value, int longest = 512, bool mayBeEmpty = false);
int readProxyInt(const Json &value, int lowest, int highest);
qint64 readProxyCents(const Json &value);
const Json &readProxyObject(const Json &value);

void requireSolva(bool holds, const char *message);

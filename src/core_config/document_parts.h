#pragma once

#include "json.h"

// Parts of the core's document. In a profile they may be missing or null, which is the same, or be of the wrong kind,
// which throws a FormatError. What these functions give is valid until its map gets another key.

Json *valueIn(Json &map, const char *key);  // nullptr if it is missing
Json *mapIn(Json &map, const char *key);
Json *listIn(Json &map, const char *key);
QStringList textsIn(Json &map, const char *key);
// Empty for all that is no text, even if it isn't in a map.
QString textIn(const Json &map, const char *key);

// A text as it is, a number or truth value as it is written.
QString plainText(const Json &value);

// Whether there are the rules that a rule or a filter names. The core refuses a document where they are missing.
bool hasRuleSet(Json &document, const QString &name);

// An empty map or list is put where there is none yet.
Json &madeMapIn(Json &map, const char *key);
Json &madeListIn(Json &map, const char *key);

// Makes a map of an empty profile. Throws FormatError for what is none, or is nested so deeply that it would exhaust
// the stack of those who walk through it.
void expectProfile(Json &profile);

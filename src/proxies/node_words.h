#pragma once

#include "json.h"

// The words by which the program understands what nodes are called. They stand in node_words.json.
Json nodeWords(const char *section);

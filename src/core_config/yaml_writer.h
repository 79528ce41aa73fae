#pragma once

#include "json.h"

// The document as YAML text that every reader reads back unchanged, whatever characters its texts and keys hold.
QByteArray writeYamlDocument(const Json &document);

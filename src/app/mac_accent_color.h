#pragma once

#include <QRgb>
#include <optional>

// The colour that the user has chosen for all programs in a Mac's settings. Other systems have none.
std::optional<QRgb> macAccentColor();

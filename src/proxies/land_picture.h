#pragma once

#include <QImage>

// Draws the land of the world with its borders, for the part that is given in shares of the map's width. A border is
// `line` pixels wide. It takes a moment: the first time, the borders are read.
QImage drawLand(const QRectF &part, QSize size, double line, bool dark);

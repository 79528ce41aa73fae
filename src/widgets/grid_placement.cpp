#include "grid_placement.h"

#include <limits>

// Widths that were divided and added up again don't meet exactly.
constexpr qreal tolerance = 1.0000000001;

// What is filled so far, from left to right: to the right end of each run the grid is taken down to its bottom.
struct Run {
  qreal end;
  qreal bottom;
};

static QPointF findPlace(const QList<Run> &skyline, qreal width, qreal gridWidth) {
  QPointF best(0, std::numeric_limits<qreal>::infinity());
  for (const Run &candidate : skyline) {
    const qreal top = candidate.bottom;
    if (best.y() - top < tolerance) continue;
    qreal left = 0;
    for (const Run &run : skyline) {
      if (left + width - gridWidth >= tolerance) break;
      if (run.bottom - top >= tolerance) {
        left = run.end;
      } else if (width - (run.end - left) < tolerance) {
        best = {left, top};
        break;
      }
    }
  }
  return best;
}

// A place begins where a run does.
static QList<Run> filled(const QList<Run> &skyline, qreal left, const Run &added) {
  QList<Run> next;
  for (const Run &run : skyline)
    if (run.end <= left) next << run;
  next << added;
  for (const Run &run : skyline)
    if (run.end > added.end) next << run;
  return next;
}

QList<QPointF> placeTiles(const QList<QSizeF> &tiles, qreal gridWidth, qreal spacing) {
  QList<Run> skyline{{gridWidth, 0}};
  QList<QPointF> places;
  for (const QSizeF &tile : tiles) {
    const qreal width = std::min(tile.width(), gridWidth);
    const QPointF place = findPlace(skyline, width, gridWidth);
    places << place;
    skyline = filled(skyline, place.x(),
                     {std::min(place.x() + width + spacing, gridWidth), place.y() + tile.height() + spacing});
  }
  return places;
}

QVariantList GridPlacement::place(const QVariantList &tiles, qreal gridWidth, qreal spacing) {
  QList<QSizeF> sizes;
  for (const QVariant &tile : tiles) sizes << tile.toSizeF();
  QVariantList places;
  for (const QPointF &place : placeTiles(sizes, gridWidth, spacing)) places << place;
  return places;
}

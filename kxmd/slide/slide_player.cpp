/*
 * Turns polylines and polygons into slide records in the colour set last; an unfilled polygon
 * becomes a closed polyline.
 */
#include "slide/slide_player.h"

void CSlidePlayer::addPolyline(int count, const POINT* points, bool closed) {
  for (int i = 1; i < count; ++i)
    records_.append(SlideRecord{SlideKind::Vector, colour_, {points[i - 1], points[i]}});
  // A single point becomes a vector of no length, and a closed line gets its side back to the
  // start.
  if (count == 1 || (closed && count > 0))
    records_.append(SlideRecord{SlideKind::Vector, colour_, {points[count - 1], points[0]}});
}

void CSlidePlayer::addFilledPolygon(int count, const POINT* points, bool filled) {
  if (!filled) return addPolyline(count, points, true);
  SlideRecord fill{SlideKind::Fill, colour_, KxArray<POINT>()};
  for (int i = 0; i < count; ++i) fill.points.append(points[i]);
  if (count > 0) records_.append(std::move(fill));
}

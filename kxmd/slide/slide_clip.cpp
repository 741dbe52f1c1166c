#include "slide/slide_clip.h"

#include <algorithm>
#include <limits>

#include "kxbase/clip_utils.h"

namespace {

// Holds the product of two differences of coordinates.
__extension__ using Wide = __int128;

LONG limited(Wide value) {
  using Limits = std::numeric_limits<LONG>;
  return static_cast<LONG>(std::clamp<Wide>(value, Limits::min(), Limits::max()));
}

enum Side { kLeft = 1, kRight = 2, kBelow = 4, kAbove = 8 };

int sidesOutside(const SlideArea& area, Wide x, Wide y) {
  return (x < area.xMin ? kLeft : 0) | (x > area.xMax ? kRight : 0) | (y < area.yMin ? kBelow : 0) |
         (y > area.yMax ? kAbove : 0);
}

SlideArea boxOf(const KxArray<POINT>& points) {
  if (points.isEmpty()) return {};
  SlideArea box{points[0].x, points[0].y, points[0].x, points[0].y};
  for (const POINT& point : points)
    box = {std::min(box.xMin, point.x), std::min(box.yMin, point.y), std::max(box.xMax, point.x),
           std::max(box.yMax, point.y)};
  return box;
}

// Appends what can be seen of the record.
void appendVisible(SlideRecordList& visible, SlideRecord&& record, const SlideArea& area) {
  const SlideArea box = boxOf(record.points);
  const int low = sidesOutside(area, box.xMin, box.yMin), high = sidesOutside(area, box.xMax, box.yMax);
  if (low & high) return;
  if (low == 0 && high == 0) {
    visible.append(std::move(record));
  } else if (record.kind == SlideKind::Fill) {
    SlideRecordList parts{std::move(record)};
    if (clipPolygonRecordToRect(parts, 0, area)) visible.append(parts);
  } else if (record.kind == SlideKind::Vector && record.points.length() == 2) {
    POINT &from = record.points[0], &to = record.points[1];
    if (clipSegmentToRect(area, from.x, from.y, to.x, to.y)) visible.append(std::move(record));
  }
}

}  // namespace

ClipResult clipSegmentToRect(const SlideArea& area, LONG& x1, LONG& y1, LONG& x2, LONG& y2) {
  ClipResult result = kUnchanged;
  for (;;) {
    const int first = sidesOutside(area, x1, y1), second = sidesOutside(area, x2, y2);
    if (first & second) return kNothingVisible;
    if (!(first | second)) return result;
    result = kClipped;
    const Wide dx = Wide{x2} - x1, dy = Wide{y2} - y1;
    const int sides = first ? first : second;
    LONG &x = first ? x1 : x2, &y = first ? y1 : y2;
    if (sides >= kBelow) {
      const LONG edge = sides & kAbove ? area.yMax : area.yMin;
      x = limited(x + (Wide{edge} - y) * dx / dy);
      y = edge;
    } else {
      const LONG edge = sides & kRight ? area.xMax : area.xMin;
      y = limited(y + (Wide{edge} - x) * dy / dx);
      x = edge;
    }
  }
}

bool clipPolygonRecordToRect(SlideRecordList& records, int index, const SlideArea& area) {
  using Polygon = KxArray<KxGePoint2d>;
  const double left = area.xMin, bottom = area.yMin, right = area.xMax, top = area.yMax;
  Polygon outline;
  for (const POINT& point : records[index].points)
    outline.append(KxGePoint2d{double(point.x), double(point.y)});
  KxArray<Polygon> parts;
  if (!KxGeClipUtils::clipClosedPolylineBySimplePolygon(
          outline, {{left, bottom}, {right, bottom}, {right, top}, {left, top}}, parts) ||
      parts.isEmpty())
    return false;
  SlideRecord visible = records[index];
  records.removeAt(index);
  for (const Polygon& part : parts) {
    visible.points.removeAll();
    for (const KxGePoint2d& point : part)
      visible.points.append(POINT{static_cast<LONG>(point.x), static_cast<LONG>(point.y)});
    records.insertAt(index++, visible);
  }
  return true;
}

void fitSlideRecordsToView(SlideRecordList& records, LONG left, LONG top, LONG width, LONG height) {
  SlideRecordList visible;
  for (SlideRecord& record : records) {
    for (POINT& point : record.points)
      point = {limited(Wide{point.x} - left), limited(Wide{top} + height - point.y)};
    appendVisible(visible, std::move(record), {0, 0, width, height});
  }
  records = std::move(visible);
}

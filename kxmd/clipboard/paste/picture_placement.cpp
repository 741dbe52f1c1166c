/*
 * Keeps the scale, axis directions and world transform that a picture's records have set up so
 * far, and turns points and text heights into drawing units with them. Records must go through
 * take in their order, since point and textHeight answer by the state of that moment. Saved states
 * form a stack, which a restoring record unwinds.
 */
#include "clipboard/paste/picture_placement.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::size_t kMostSaved = 4096;  // more are damage

bool isFinite(const XFORM& t) {
  const float parts[] = {t.eM11, t.eM12, t.eM21, t.eM22, t.eDx, t.eDy};
  return std::all_of(std::begin(parts), std::end(parts), [](float part) { return std::isfinite(part); });
}

}  // namespace

// Playing goes on with those that are saved, so that pens and fonts come back too.
bool PicturePlacement::take(const ENHMETARECORD& record) {
  const RecordReader reader = readerOf(record);
  switch (record.iType) {
    case EMR_SETWINDOWEXTEX:
      return setExtent(reader), true;
    case EMR_SETWORLDTRANSFORM:
      if (isFinite(transformOf(record))) now_.transform = transformOf(record);
      hasTransform_ = true;
      return true;
    case EMR_MODIFYWORLDTRANSFORM:
      return modify(record), true;
    case EMR_SAVEDC:
      if (saved_.size() < kMostSaved) saved_.push_back(now_);
      return false;
    case EMR_RESTOREDC:
      return restore(reader.at(8)), false;
  }
  return false;
}

void PicturePlacement::setExtent(const RecordReader& record) {
  const double width = record.at(8), height = record.at(12);
  if (width == 0 || height == 0) return;
  // The smaller ratio keeps the proportions and lets both sides fit: a view of 200 by 100 and an
  // extent of 400 by 100 give 0.5 and 1, so 0.5 counts.
  now_.scale = unitsPerPixel_ * std::min(view_.cx / std::abs(width), view_.cy / std::abs(height));
  now_.right = width < 0 ? -1 : 1;
  // Pictures count downwards and drawings upwards, so a positive height turns the axis over.
  now_.down = height < 0 ? 1 : -1;
}

void PicturePlacement::modify(const ENHMETARECORD& record) {
  enum { Identity = 1, Before = 2, After = 3 };
  const XFORM change = transformOf(record);
  const LONG mode = readerOf(record).at(32);
  const XFORM changed = mode == Identity ? XFORM()
                        : mode == Before ? product(change, now_.transform)
                        : mode == After  ? product(now_.transform, change)
                                         : now_.transform;
  if (isFinite(changed)) now_.transform = changed;
}

void PicturePlacement::restore(LONG saved) {
  // Negated in 64 bits, as the least LONG has no positive counterpart. Zero and positive levels
  // change nothing.
  const auto back = saved < 0 ? -static_cast<std::int64_t>(saved) : std::int64_t{0};
  if (back == 0 || back > static_cast<std::int64_t>(saved_.size())) return;
  // With three saved states, -2 leaves two, brings back the second and takes it off, so that one
  // remains.
  saved_.resize(saved_.size() - static_cast<std::size_t>(back) + 1);
  now_ = saved_.back();
  saved_.pop_back();
}

KxGePoint3d PicturePlacement::point(const POINT& at) const {
  const XFORM& t = now_.transform;
  const float x = static_cast<float>(at.x), y = static_cast<float>(at.y);
  return {double{x * t.eM11 + y * t.eM21 + t.eDx} * now_.scale * now_.right,
          double{x * t.eM12 + y * t.eM22 + t.eDy} * now_.scale * now_.down, 0};
}

double PicturePlacement::textHeight(double height) const {
  return std::abs(height * std::hypot(now_.transform.eM21, now_.transform.eM22) * now_.scale);
}

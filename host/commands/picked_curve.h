#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "kxdb/curves.h"
#include "kxdb/subentity.h"

// A curve that the user points at, or the segment of a polyline there, as it lies in the space.
struct PickedCurve {
  KxDbFullSubentPath path;
  std::unique_ptr<KxDbCurve> curve;
  bool isReversed = false;  // an arc that its polyline goes through with the clock
};
using CurveTest = std::function<bool(const KxDbCurve& curve)>;
// Of several that lie at the point the topmost that fits, or else another one.
std::optional<PickedCurve> pickCurve(const wchar_t* prompt, const CurveTest& fits);

struct RoundShape {
  KxGePoint3d center;
  KxGeVector3d normal;
  double radius = 0;
  double startAngle = 0;
  double endAngle = 0;
};
// Of an arc or a circle.
std::optional<RoundShape> roundShape(const KxDbCurve& curve);

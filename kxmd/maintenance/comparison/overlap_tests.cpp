/*
 * Decides whether two curves run along each other and notes the shared stretches as parameter
 * ranges, one record for each curve. overlapCurves picks the test by kind. The tests for circles
 * and ellipses first make sure that both arcs lie on the same full curve, and overlapArcs then
 * compares what each covers of it. Segments are compared by projecting one onto the other. A
 * record gets either its whole flag or ranges in its own curve's parameters, so the two records
 * can hold different numbers for one stretch.
 */
#include "maintenance/comparison/overlap_tests.h"

#include <algorithm>

#include "access/fuzzy_equal.h"
#include "access/turns.h"

namespace {

constexpr double kSameNumber = 1e-10;

// Passing either test is enough, so radii that differ by more than equalPoint can still count as
// the same through fuzzyEqual.
bool isSameLength(double a, double b, const KxGeTol& tolerance) {
  return std::abs(a - b) <= tolerance.equalPoint || fuzzyEqual(a, b, kSameNumber);
}

// Opposite directions are parallel too.
bool isParallel(const KxGeVector3d& a, const KxGeVector3d& b) {
  // The cross product's length is |a||b| times the sine of the angle, so scaling the tolerance by
  // both lengths makes the test independent of them. A zero vector passes as parallel to anything.
  return a.crossProduct(b).length() <= KxGeContext::gTol.equalVector * a.length() * b.length();
}

// Measures the distance from the endless line, given that direction() has unit length. A point far
// beyond the segment's ends passes too.
bool liesOnLine(const KxGeLineSeg3d& line, const KxGePoint3d& point, const KxGeTol& tolerance) {
  return (point - line.piece().origin).crossProduct(line.direction()).length() <= tolerance.equalPoint;
}

// The longer one says more exactly how its line goes on.
bool isCollinear(const KxGeLineSeg3d& a, const KxGeLineSeg3d& b, const KxGeTol& tolerance) {
  const bool isFirstLonger = a.piece().end >= b.piece().end;
  const KxGeLineSeg3d &line = isFirstLonger ? a : b, &other = isFirstLonger ? b : a;
  return liesOnLine(line, other.piece().origin, tolerance) && liesOnLine(line, other.endPoint(), tolerance);
}

void addSorted(OverlapRecord& record, const KxGeCurve3d& curve, const KxGePoint3d& p, const KxGePoint3d& q) {
  // The curve may run against the order of p and q, hence the sorting. The braces make std::minmax
  // return copies; given two temporaries without them, it would return dangling references.
  const auto [lower, upper] = std::minmax({curve.paramOf(p), curve.paramOf(q)});
  record.add(lower, upper);
}

// Compares the ends only, in either direction. That settles it for segments, but two arcs of one
// circle can share both ends and still be opposite halves, so overlapArcs also checks a middle.
bool isSameSegment(const KxGeCurve3d& a, const KxGeCurve3d& b, const KxGeTol& tolerance) {
  const KxGePoint3d start = a.startPoint(), end = a.endPoint();
  const KxGePoint3d from = b.startPoint(), to = b.endPoint();
  return (start.isEqualTo(from, tolerance) && end.isEqualTo(to, tolerance)) ||
         (start.isEqualTo(to, tolerance) && end.isEqualTo(from, tolerance));
}

// What an open arc covers of a closed one.
void addCovered(OverlapRecord& record, const KxGeCurve3d& closed, const KxGeCurve3d& arc) {
  const double start = closed.paramOf(arc.startPoint()), end = closed.paramOf(arc.endPoint());
  // Two points split a closed curve into two ways round, and the arc's middle tells which one is
  // meant. In degrees, an arc from 350 to 10 has its middle at 0, which isn't between 10 and 350,
  // so the range becomes 350 to 370.
  const double middle = closed.paramOf(curveMidPoint(arc));
  const auto [low, high] = std::minmax(start, end);
  if (low < middle && middle < high)
    record.add(low, high);
  else
    record.add(high, low + kFullTurn);
}

// The parts of a curve between its ends and the points that lie on the other one too.
void addShared(OverlapRecord& record, const KxGeCurve3d& curve, const KxGeCurve3d& other,
               const std::vector<KxGePoint3d>& contacts, const KxGeTol& tolerance) {
  KxGeInterval interval;
  curve.getInterval(interval);
  // Cutting at both ends and at the contacts leaves pieces that are wholly on the other curve or
  // wholly off it, so one test at each middle suffices. With arcs of 0 to 90 and 60 to 180
  // degrees, the first is cut at 0, 60, 90 and 90: the middle 30 is off, 75 is on, and the empty
  // last piece is skipped.
  std::vector<double> params = {interval.lowerBound, interval.upperBound};
  for (const KxGePoint3d& point : contacts) params.push_back(curve.paramOf(point));
  std::sort(params.begin(), params.end());
  for (std::size_t i = 1; i < params.size(); ++i) {
    const double lower = params[i - 1], upper = params[i];
    const bool isLong = curve.length(lower, upper) > tolerance.equalPoint;
    if (isLong && other.isOn(curve.evalPoint((lower + upper) / 2), tolerance)) record.add(lower, upper);
  }
}

// Of arcs on one and the same circle or ellipse.
bool overlapArcs(const KxGeEllipArc3d& a, const KxGeEllipArc3d& b, const KxGeTol& tolerance,
                 OverlapRecord& ofA, OverlapRecord& ofB) {
  const bool isClosedA = a.isClosed(tolerance), isClosedB = b.isClosed(tolerance);
  if (isClosedA || isClosedB) {
    // A closed curve covers all of the other one, whereas the other one covers only its own
    // stretch of it.
    if (isClosedA)
      ofB.whole = true;
    else
      addCovered(ofB, b, a);
    if (isClosedB)
      ofA.whole = true;
    else
      addCovered(ofA, a, b);
    return true;
  }
  // With the same ends, the arcs are either one and the same or the two that complete each other,
  // such as 0 to 180 and 180 to 360 degrees.
  if (isSameSegment(a, b, tolerance)) return ofA.whole = ofB.whole = b.isOn(curveMidPoint(a), tolerance);
  std::vector<KxGePoint3d> contacts;
  for (const auto& [from, to] : {std::pair<const KxGeCurve3d*, const KxGeCurve3d*>{&b, &a}, {&a, &b}})
    for (const KxGePoint3d& point : {from->startPoint(), from->endPoint()})
      if (to->isOn(point, tolerance)) contacts.push_back(point);
  // Arcs on one curve that overlap have an end of at least one of them on the other, so no contact
  // means that they are apart.
  if (contacts.empty()) return false;
  addShared(ofA, a, b, contacts, tolerance);
  addShared(ofB, b, a, contacts, tolerance);
  // Arcs that only touch, such as 0 to 90 and 90 to 180 degrees, have contacts but no shared
  // piece, and end here with false.
  return !ofA.starts.isEmpty() && !ofB.starts.isEmpty();
}

}  // namespace

KxGePoint3d curveMidPoint(const KxGeCurve3d& curve) {
  KxGeInterval interval;
  curve.getInterval(interval);
  return curve.evalPoint((interval.lowerBound + interval.upperBound) / 2);
}

bool overlapLineSegments(const KxGeLineSeg3d& a, const KxGeLineSeg3d& b, const KxGeTol& tolerance,
                         OverlapRecord& ofA, OverlapRecord& ofB) {
  const double length = a.piece().end;
  // A segment without length has no direction that the tests below could rely on.
  const bool hasLengths = length > tolerance.equalPoint && b.piece().end > tolerance.equalPoint;
  if (!hasLengths || !isCollinear(a, b, tolerance)) return false;
  if (isSameSegment(a, b, tolerance)) return ofA.whole = ofB.whole = true;
  // Gives the distance along a, cut to its ends. If a is 10 long and b runs from 6 to 14, the
  // places are 6 and 10; if b runs from 12 to 14, both become 10 and the empty stretch is refused.
  const auto place = [&](const KxGePoint3d& point) {
    return std::clamp((point - a.piece().origin).dotProduct(a.direction()), 0.0, length);
  };
  const auto [lower, upper] = std::minmax({place(b.piece().origin), place(b.endPoint())});
  if (upper - lower <= tolerance.equalPoint) return false;
  ofA.add(lower, upper);
  // b can start elsewhere or run the other way, so its range is found from the points and not from
  // the distances along a.
  addSorted(ofB, b, a.evalPoint(lower), a.evalPoint(upper));
  return true;
}

bool overlapCircularArcs(const KxGeCircArc3d& a, const KxGeCircArc3d& b, const KxGeTol& tolerance,
                         OverlapRecord& ofA, OverlapRecord& ofB) {
  return isSameLength(a.radius(), b.radius(), tolerance) && a.center().isEqualTo(b.center(), tolerance) &&
         isParallel(a.normal(), b.normal()) && overlapArcs(a, b, tolerance, ofA, ofB);
}

// The major axes must be parallel as well, because equal radii around one centre still allow a
// turned ellipse. Opposite axes pass, since half a turn maps an ellipse onto itself.
bool overlapEllipticalArcs(const KxGeEllipArc3d& a, const KxGeEllipArc3d& b, const KxGeTol& tolerance,
                           OverlapRecord& ofA, OverlapRecord& ofB) {
  return isSameLength(a.majorRadius(), b.majorRadius(), tolerance) &&
         isSameLength(a.minorRadius(), b.minorRadius(), tolerance) &&
         a.center().isEqualTo(b.center(), tolerance) && isParallel(a.normal(), b.normal()) &&
         isParallel(a.majorAxis(), b.majorAxis()) && overlapArcs(a, b, tolerance, ofA, ofB);
}

bool overlapCurves(const KxGeSimpleCurve3d& a, const KxGeSimpleCurve3d& b, const KxGeTol& tolerance,
                   OverlapRecord& ofA, OverlapRecord& ofB) {
  // The curve type is deduced from the function passed in. The casts are unchecked, so the kinds
  // must be compared before this is called.
  const auto test = [&]<typename Curve>(bool (*overlap)(const Curve&, const Curve&, const KxGeTol&,
                                                        OverlapRecord&, OverlapRecord&)) {
    return overlap(static_cast<const Curve&>(a), static_cast<const Curve&>(b), tolerance, ofA, ofB);
  };
  if (a.kind() != b.kind()) return false;
  switch (a.kind()) {
    case KxGeEntity3d::kLineSeg:
      return test(&overlapLineSegments);
    case KxGeEntity3d::kCircArc:
      return test(&overlapCircularArcs);
    // Whatever is neither a segment nor a circular arc is cast to an elliptical arc, so a further
    // kind of simple curve needs a case of its own.
    default:
      return test(&overlapEllipticalArcs);
  }
}

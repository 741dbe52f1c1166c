/*
 * Lists the properties of lines, arcs, polylines and other curves. Where a member function of the
 * class has the answer, the row reads it directly; the small functions here work out the rest,
 * such as lengths, areas and angles, and cast the object to the class that their rows belong to.
 * The table is made once, and its rows are what propertiesOf points to.
 */
#include <cmath>

#include "host/kxdb/curves/measures.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/properties/reading.h"
#include "kxdb/arc.h"
#include "kxdb/ellipse.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "kxdb/vertex_polylines.h"

namespace {

using P = ObjectProperty;

// Enough for lengths, areas and end points, which are asked of any curve in the same way. The cast
// is unchecked, so the rows that use it must belong to classes derived from KxDbCurve.
const KxDbCurve& curve(const KxDbObject& object) { return static_cast<const KxDbCurve&>(object); }

// Also serves as the circumference of a circle and the length of an arc.
KxValue length(const KxDbObject& object) { return lengthOf(curve(object)); }
KxValue area(const KxDbObject& object) { return areaOf(curve(object)); }
// The curve fills in a point that it is given, while read needs a function without arguments that
// returns its value. Lines and arcs differ here: a line has such a function, an arc goes through
// this one.
KxValue startPoint(const KxDbObject& object) {
  KxGePoint3d point;
  curve(object).getStartPoint(point);
  return point;
}
KxValue endPoint(const KxDbObject& object) {
  KxGePoint3d point;
  curve(object).getEndPoint(point);
  return point;
}

// From start to end, so swapping the ends turns the sign of each part: from (1, 1, 0) to (4, 5, 0)
// it is (3, 4, 0).
KxGeVector3d wayOf(const KxDbObject& object) {
  const auto& line = static_cast<const KxDbLine&>(object);
  return line.endPoint() - line.startPoint();
}
// A vector has to become a point first, to be shown with X, Y and Z as other points are.
KxValue lineWay(const KxDbObject& object) { return asValue(wayOf(object)); }
KxValue lineAngle(const KxDbObject& object) {
  // A line whose ends coincide has no direction, so it gets 0 and angleInPlane is not asked.
  // Otherwise the angle is taken in the plane that has the Z axis as its normal.
  return wayOf(object).length() == 0 ? 0.0 : angleInPlane(wayOf(object), KxGeVector3d::kZAxis);
}

KxValue diameter(const KxDbObject& object) { return static_cast<const KxDbCircle&>(object).radius() * 2; }

const KxDbEllipse& ellipse(const KxDbObject& object) { return static_cast<const KxDbEllipse&>(object); }
KxValue majorRadius(const KxDbObject& object) { return ellipse(object).majorAxis().length(); }
KxValue minorRadius(const KxDbObject& object) {
  return ellipse(object).majorAxis().length() * ellipse(object).radiusRatio();
}

}  // namespace

const std::vector<ClassProperties>& curveProperties() {
  // The type decides how a number is shown. The angles of an arc are directions and those of an
  // ellipse turns, so shown gives them different units; the total angle of an arc is a turn as
  // well. Normals and direction vectors are listed as points, which gives them names for their
  // three parts. A row such as that of KxDb2dPolyline holds just what the class adds, since
  // propertiesOf collects the rest from its ancestors.
  static const std::vector<ClassProperties> table{
      {KxDbLine::desc,
       {{L"StartPoint", L"Start", P::kPoint, read<&KxDbLine::startPoint>},
        {L"EndPoint", L"End", P::kPoint, read<&KxDbLine::endPoint>},
        {L"Delta", L"Delta", P::kPoint, lineWay},
        {L"Length", L"Length", P::kLength, length},
        {L"Angle", L"Angle", P::kDirection, lineAngle}}},
      {KxDbCircle::desc,
       {{L"Center", L"Center", P::kPoint, read<&KxDbCircle::center>},
        {L"Radius", L"Radius", P::kLength, read<&KxDbCircle::radius>},
        {L"Diameter", L"Diameter", P::kLength, diameter},
        {L"Circumference", L"Circumference", P::kLength, length},
        {L"Area", L"Area", P::kArea, area},
        {L"Normal", L"Normal", P::kPoint, read<&KxDbCircle::normal>}}},
      {KxDbArc::desc,
       {{L"Center", L"Center", P::kPoint, read<&KxDbArc::center>},
        {L"StartPoint", L"Start", P::kPoint, startPoint},
        {L"EndPoint", L"End", P::kPoint, endPoint},
        {L"Radius", L"Radius", P::kLength, read<&KxDbArc::radius>},
        {L"StartAngle", L"Start angle", P::kDirection, read<&KxDbArc::startAngle>},
        {L"EndAngle", L"End angle", P::kDirection, read<&KxDbArc::endAngle>},
        {L"TotalAngle", L"Total angle", P::kTurn, read<&KxDbArc::totalAngle>},
        {L"ArcLength", L"Arc length", P::kLength, length},
        {L"Area", L"Area", P::kArea, area},
        {L"Normal", L"Normal", P::kPoint, read<&KxDbArc::normal>}}},
      {KxDbEllipse::desc,
       {{L"Center", L"Center", P::kPoint, read<&KxDbEllipse::center>},
        {L"MajorRadius", L"Major radius", P::kLength, majorRadius},
        {L"MinorRadius", L"Minor radius", P::kLength, minorRadius},
        {L"RadiusRatio", L"Radius ratio", P::kReal, read<&KxDbEllipse::radiusRatio>},
        {L"StartAngle", L"Start angle", P::kTurn, read<&KxDbEllipse::startAngle>},
        {L"EndAngle", L"End angle", P::kTurn, read<&KxDbEllipse::endAngle>},
        {L"Area", L"Area", P::kArea, area}}},
      {KxDbPolyline::desc,
       {{L"Closed", L"Closed", P::kSwitch, read<&KxDbPolyline::isClosedByFlag>},
        {L"Elevation", L"Elevation", P::kReal, read<&KxDbPolyline::elevation>},
        {L"Area", L"Area", P::kArea, area},
        {L"Length", L"Length", P::kLength, length}}},
      {KxDbVertexPolyline::desc,
       {{L"Closed", L"Closed", P::kSwitch, read<&KxDbVertexPolyline::isClosedByFlag>},
        {L"Area", L"Area", P::kArea, area},
        {L"Length", L"Length", P::kLength, length}}},
      {KxDb2dPolyline::desc, {{L"Elevation", L"Elevation", P::kReal, read<&KxDb2dPolyline::elevation>}}},
      {KxDbSpline::desc,
       {{L"StartPoint", L"Start", P::kPoint, startPoint},
        {L"EndPoint", L"End", P::kPoint, endPoint},
        {L"Area", L"Area", P::kArea, area},
        {L"Length", L"Length", P::kLength, length}}},
      {KxDbRay::desc,
       {{L"BasePoint", L"Base", P::kPoint, read<&KxDbRay::basePoint>},
        {L"DirectionVector", L"Direction", P::kPoint, read<&KxDbRay::unitDir>}}},
      {KxDbXline::desc,
       {{L"BasePoint", L"Base", P::kPoint, read<&KxDbXline::basePoint>},
        {L"DirectionVector", L"Direction", P::kPoint, read<&KxDbXline::unitDir>}}},
      {KxDbPoint::desc, {{L"Coordinates", L"Position", P::kPoint, read<&KxDbPoint::position>}}},
  };
  return table;
}

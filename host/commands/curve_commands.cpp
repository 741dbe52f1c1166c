/*
 * Draws points, arcs, ellipses, polylines, splines, rays and endless lines from what the user
 * enters. Prompts work in the user's coordinate system, and kxdbUcs2Wcs turns the points into
 * world coordinates when an entity is filled. Input is checked before draw is called, so that
 * refused points leave nothing in the drawing, and a null from draw ends the command. For
 * polylines, askVertices collects the points first and the keyword then decides which class is
 * drawn.
 */
#include "host/commands/curve_commands.h"

#include "host/commands/hatch_command.h"
#include "host/commands/new_entity.h"
#include "host/commands/own_commands.h"
#include "host/commands/point_input.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxdb/entities/facing.h"
#include "kxbase/lines.h"
#include "kxdb/arc.h"
#include "kxdb/ellipse.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "kxdb/vertex_polylines.h"

namespace {

void point() {
  KxGePoint3d at;
  if (!askUserPoint(L"Specify a point: ", at)) return;
  if (const auto entity = draw<KxDbPoint>()) entity->setPosition(kxdbUcs2Wcs(at));
}

// Through three points. It always goes against the clock, and may start at the last of them.
void arc() {
  KxGePoint3d start, middle, end;
  if (!askUserPoint(L"Specify start point of arc: ", start) ||
      !askUserPoint(L"Specify second point of arc: ", middle, &start) ||
      !askUserPoint(L"Specify end point of arc: ", end, &middle))
    return;
  const KxGeVector3d a = middle - start, b = end - start;
  // Positive when the three points turn against the clock, negative when they turn with it. Near
  // zero they have no circle, and the division below would fail.
  const double across = a.crossProduct(b).z;
  if (std::abs(across) <= KxGeContext::gTol.equalPoint) {
    kxutComplain(L"The points lie on one line.\n");
    return;
  }
  const double aa = a.dotProduct(a), bb = b.dotProduct(b);
  // The way from the start to the centre of the circle. For (0,0), (1,1), (2,0), across is -2, aa
  // is 2 and bb is 4, which gives (1,0) and a radius of 1.
  const KxGeVector3d out{(b.y * aa - a.y * bb) / (2 * across), (a.x * bb - b.x * aa) / (2 * across), 0};
  const KxGePoint3d center = kxdbUcs2Wcs(start + out);
  // Arcs run against the clock, so points given the other way round change ends. The centre must
  // be worked out before, as it is reckoned from the first start.
  if (across < 0) std::swap(start, end);
  const auto entity = draw<KxDbArc>();
  if (!entity) return;
  entity->setCenter(center);
  entity->setRadius(out.length());
  entity->setNormal(planeNormal());
  entity->setStartAngle(angleInPlane(kxdbUcs2Wcs(start) - center, planeNormal()));
  entity->setEndAngle(angleInPlane(kxdbUcs2Wcs(end) - center, planeNormal()));
}

void ellipse() {
  KxGePoint3d center, axis;
  double other = 0;
  if (!askUserPoint(L"Specify center of ellipse: ", center) ||
      !askUserPoint(L"Specify endpoint of axis: ", axis, &center))
    return;
  // Refuses Enter, zero and negative numbers at the next prompt, so that the other axis has a
  // length.
  kxedInitGet(RSG_NONULL | RSG_NOZERO | RSG_NONEG, nullptr);
  if (kxedGetDist(&center, L"Specify distance to other axis: ", other) != RTNORM) return;
  const KxGeVector3d along = kxdbUcs2Wcs(axis - center);
  // Lies in the drawing plane at a right angle to the first axis, with the distance typed as its
  // length.
  const KxGeVector3d across = planeNormal().crossProduct(along).normal() * other;
  const KxDbCurvePiece shape{
      .start = 0, .end = 2 * M_PI, .origin = kxdbUcs2Wcs(center), .u = along, .v = across, .turn = 1};
  // Unlike the other curves it is filled before it is drawn, so an ellipse without a proper axis
  // never enters the drawing.
  auto made = std::make_unique<KxDbEllipse>();
  if (made->setShape(shape) == Kstx::eOk)
    draw(std::move(made));
  else
    kxutComplain(L"The axis needs a length.\n");
}

struct Vertex {
  KxGePoint3d point;
  double bulge = 0;  // of the segment that starts here
};

// Asks for the vertices after the first one, whose segments are arcs or lines. Whoever gives up keeps those
// that he has given.
void askVertices(std::vector<Vertex>& vertices, bool& isClosed) {
  // There has to be a first vertex already, as each prompt starts from the last one.
  for (;;) {
    KxGePoint3d next;
    kxedInitGet(0, L"Bulge Close Undo");
    const int status =
        kxedGetPoint(&vertices.back().point, L"Specify next point or [Bulge/Close/Undo]: ", next);
    const std::wstring keyword = status == RTKWORD ? Host::current().prompts.lastInput : L"";
    // With a single vertex there is nothing to close. The keyword then has no effect and the
    // prompt comes again.
    isClosed = keyword == L"Close" && vertices.size() > 1;
    if (isClosed || (status != RTNORM && status != RTKWORD)) return;
    if (status == RTNORM) {
      vertices.push_back({next});
    } else if (keyword == L"Bulge") {
      // Goes to the last vertex, where the next segment starts: 0 is a line, 1 a half circle. Only
      // cancelling ends the input here.
      if (kxedGetDist(nullptr, L"Specify bulge of the next segment: ", vertices.back().bulge) == RTCAN)
        return;
    } else if (keyword == L"Undo" && vertices.size() > 1) {
      vertices.pop_back();
      // The bulge belonged to the segment that was just taken back, so the next one starts as a
      // line.
      vertices.back().bulge = 0;
    }
  }
}

template <typename Polyline, typename VertexClass>
void drawWithVertices(const std::vector<Vertex>& vertices, bool isClosed) {
  const auto polyline = draw<Polyline>();
  if (!polyline) return;
  polyline->setClosed(isClosed);
  // Stays the identity for 3D polylines, whose vertices are given in world coordinates. Those of
  // 2D ones are given in the plane of the polyline.
  KxGeMatrix3d fromWorld;
  if constexpr (std::is_same_v<Polyline, KxDb2dPolyline>) {
    polyline->setNormal(planeNormal());
    fromWorld = KxGeMatrix3d::planeToWorld(planeNormal()).inverse();
    // The first vertex alone gives the height of the whole polyline.
    polyline->setElevation((fromWorld * kxdbUcs2Wcs(vertices.front().point)).z);
  }
  for (const Vertex& vertex : vertices) {
    const KxDbObjectPointer<VertexClass> added(new VertexClass);
    if (polyline->appendVertex(added.get()) != Kstx::eOk) return;
    added->setPosition(fromWorld * kxdbUcs2Wcs(vertex.point));
    // A 3D polyline has no arcs, so a bulge that was typed for it is dropped.
    if constexpr (std::is_same_v<VertexClass, KxDb2dVertex>) added->setBulge(vertex.bulge);
  }
}

void drawLight(const std::vector<Vertex>& vertices, bool isClosed) {
  const auto polyline = draw<KxDbPolyline>();
  if (!polyline) return;
  const KxGeMatrix3d fromWorld = KxGeMatrix3d::planeToWorld(planeNormal()).inverse();
  KxArray<KxDbPolylineVertex> flat;
  for (const Vertex& vertex : vertices) {
    // Into the plane of the polyline, where x and y are enough. The height is set once for all
    // vertices, from the first.
    const KxGePoint3d at = fromWorld * kxdbUcs2Wcs(vertex.point);
    flat.append({{at.x, at.y}, vertex.bulge});
  }
  polyline->setNormal(planeNormal());
  polyline->setElevation((fromWorld * kxdbUcs2Wcs(vertices.front().point)).z);
  polyline->setClosed(isClosed);
  polyline->setVertices(flat);
}

// 2D and 3D polylines keep their vertices as objects of their own.
void polyline() {
  std::wstring kind;
  // Holds one vertex from the beginning, which the start point fills.
  std::vector<Vertex> vertices(1);
  for (;;) {
    kxedInitGet(0, L"2D 3D");
    const int status = kxedGetPoint(nullptr, L"Specify start point or [2D/3D]: ", vertices[0].point);
    if (status == RTNORM) break;
    if (status != RTKWORD) return;
    // A keyword only leads to the same question again, so the last one given counts.
    kind = Host::current().prompts.lastInput;
  }
  bool isClosed = false;
  askVertices(vertices, isClosed);
  if (vertices.size() < 2) return;
  if (kind == L"3D")
    drawWithVertices<KxDb3dPolyline, KxDb3dPolylineVertex>(vertices, isClosed);
  else if (kind == L"2D")
    drawWithVertices<KxDb2dPolyline, KxDb2dVertex>(vertices, isClosed);
  else
    drawLight(vertices, isClosed);
}

void spline() {
  // The 1 is only room here. The loop counts on an empty array and asks for the first point then.
  KxArray<KxGePoint3d> points(1);
  KxGePoint3d next;
  for (;;) {
    kxedInitGet(0, points.isEmpty() ? nullptr : L"Undo");
    const int status = points.isEmpty()
                           ? kxedGetPoint(nullptr, L"Specify first point: ", next)
                           : kxedGetPoint(&points.last(), L"Specify next point or [Undo]: ", next);
    if (status == RTNORM)
      points.append(next);
    else if (status != RTKWORD)
      break;
    else if (points.length() > 1)
      points.removeAt(points.length() - 1);
  }
  if (points.length() < 2) return;
  // Converted only now, because the prompts above take the last point in the user's coordinates.
  for (KxGePoint3d& at : points) at = kxdbUcs2Wcs(at);
  const auto entity = draw<KxDbSpline>();
  if (!entity) return;
  entity->setControlPoints(points);
  entity->setThroughPoints(true);
}

template <typename Endless>
void endless() {
  KxGePoint3d from, through;
  if (!askUserPoint(L"Specify a point: ", from) || !askUserPoint(L"Specify through point: ", through, &from))
    return;
  const KxGeVector3d way = kxdbUcs2Wcs(through - from);
  // Two equal points have no direction, and normal below needs one.
  if (way.isZeroLength()) {
    kxutComplain(L"The points must differ.\n");
    return;
  }
  const auto entity = draw<Endless>();
  if (!entity) return;
  entity->setBasePoint(kxdbUcs2Wcs(from));
  entity->setUnitDir(way.normal());
}

}  // namespace

void addCurveCommands(Commands& commands) {
  addOwnCommands(commands, {{L"POINT", point},
                            {L"ARC", arc},
                            {L"ELLIPSE", ellipse},
                            {L"POLYLINE", polyline},
                            {L"PLINE", polyline},
                            {L"SPLINE", spline},
                            {L"-HATCH", drawHatch},
                            {L"RAY", endless<KxDbRay>},
                            {L"XLINE", endless<KxDbXline>}});
}

/*
 * Prints what LIST tells of an entity. Geometry comes in world coordinates and is turned into the
 * user's coordinate system just before it is formatted, with lengths going through shownLength.
 * Points and vectors meet in listNumbers, which converts nothing itself. Settings such as colour
 * and linetype are printed only where they differ from the usual.
 */
#include "host/kxdb/entities/listing.h"

#include <cmath>

#include "host/kxcore/angles.h"
#include "host/kxdb/color_text.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/thickness.h"
#include "host/kxgi/entity_boxes.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/units.h"
#include "kxdb/entity.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/plot_style.h"
#include "strings/format.h"

KxString shownLength(double value) {
  KxString text;
  kxdbRToS3(value, -1, -1, text);
  return text;
}

KxString shownDirection(const KxGeVector3d& direction) {
  // The angle is measured in the user's XY plane, after conversion; the Z part of the direction
  // has no influence on it.
  const KxGeVector3d inUcs = kxdbWcs2Ucs(direction);
  return shown(Direction{std::atan2(inUcs.y, inUcs.x)});
}

KxString shownRotation(const KxGeVector3d& normal, double rotation) {
  return shownDirection(KxGeMatrix3d::planeToWorld(normal) *
                        KxGeVector3d{std::cos(rotation), std::sin(rotation), 0});
}

void listNumbers(const wchar_t* name, const KxGePoint3d& numbers) {
  kxutPrintf(L"  %s X=%s Y=%s Z=%s\n", name, shownLength(numbers.x), shownLength(numbers.y),
             shownLength(numbers.z));
}
void listPoint(const wchar_t* name, const KxGePoint3d& point) { listNumbers(name, kxdbWcs2Ucs(point)); }
void listVector(const wchar_t* name, const KxGeVector3d& vector) {
  // A vector is added to the origin only because listNumbers takes a point; the numbers stay the
  // same.
  listNumbers(name, KxGePoint3d() + kxdbWcs2Ucs(vector));
}

void listEnds(const KxDbCurvePiece& arc) {
  constexpr double kRounding = 1e-9;
  // The sign tells which way the arc runs for the user. With u along the user's X, v along Y and a
  // turn of 1, this is 1 and the arc runs from start to end; with a turn of -1 the ends change
  // places.
  const double facing = kxdbWcs2Ucs(arc.u.crossProduct(arc.v).normal()).z * arc.turn;
  const bool isSeenFromBehind = facing < -kRounding, isSeenFromItsEdge = std::abs(facing) <= kRounding;
  listPoint(L"from point", arc.pointAt(isSeenFromBehind ? arc.end : arc.start));
  listPoint(L"to point", arc.pointAt(isSeenFromBehind ? arc.start : arc.end));
  // Seen from its edge, an arc has no clockwise side, and its two ends would leave open which way
  // it bulges, so its middle is listed as well.
  if (isSeenFromItsEdge) listPoint(L"through point", arc.pointAt((arc.start + arc.end) / 2));
}

void listVertices(const KxArray<KxGePoint3d>& vertices, const KxArray<KxDbCurvePiece>& pieces) {
  for (int i = 0; i < vertices.length(); ++i) {
    listPoint(L"at point", vertices[i]);
    // There may be fewer pieces than vertices, as when nothing follows the last one; such a vertex
    // is listed without an arc.
    if (i >= pieces.length() || pieces[i].isStraight()) continue;
    kxutPrintf(L"  arc with radius %s\n", shownLength(pieces[i].u.length()));
    listPoint(L"  about center", pieces[i].origin);
    listPoint(L"  through point", pieces[i].pointAt((pieces[i].start + pieces[i].end) / 2));
  }
}

// Where an arc goes farthest along an axis, as far as it gets there.
static void addBulgesTo(Box& box, const KxDbCurvePiece& arc) {
  for (const KxGeVector3d& axis : {KxGeVector3d::kXAxis, KxGeVector3d::kYAxis, KxGeVector3d::kZAxis}) {
    const KxGeVector3d along = kxdbUcs2Wcs(axis);
    // Along an axis, a full circle reaches hypot(u, v) to either side of its centre. With u = (5,
    // 0, 0) and v = (0, 5, 0), X gives a reach of 5 and a way of (5, 0, 0), so the candidates are
    // the centre plus and minus 5 in X.
    const double u = arc.u.dotProduct(along), v = arc.v.dotProduct(along), reach = std::hypot(u, v);
    // The axis is square to the arc's plane, so the ends already give the extent along it, and the
    // division below would be by zero.
    if (reach == 0) continue;
    const KxGeVector3d way = arc.u * (u / reach) + arc.v * (v / reach);
    for (const KxGePoint3d& farthest : {arc.origin + way, arc.origin - way})
      box.add(kxdbWcs2Ucs(arc.pointAt(arc.paramNear(farthest))));
  }
}

void listExtents(const KxArray<KxDbCurvePiece>& outline) {
  Box box;
  for (const KxDbCurvePiece& piece : outline) {
    // Points are converted before they go into the box, because its sides lie along the user's
    // axes. A box made in world coordinates and turned afterwards would be too large.
    for (const double end : {piece.start, piece.end}) box.add(kxdbWcs2Ucs(piece.pointAt(end)));
    if (!piece.isStraight()) addBulgesTo(box, piece);
  }
  if (box.isEmpty()) return;
  listNumbers(L"lower corner", box.least);
  listNumbers(L"upper corner", box.most);
}

static std::wstring lineWeightText(int weight) {
  if (weight == -2) return L"ByBlock";
  // Weights are hundredths of a millimetre, so 25 is shown as 0.25 mm. Those by layer don't get
  // here from listSettings.
  return weight < 0 ? L"Default" : text::format(L"%.2f mm", weight / 100.0);
}

static void listNamed(const wchar_t* name, KxDbObjectId object, const wchar_t* usual) {
  const KxString own = nameInDrawing(object);
  // An object without a name, or with the usual one in whatever case, prints nothing.
  if (!own.isEmpty() && own.compareNoCase(usual) != 0) kxutPrintf(L"  %s: \"%s\"\n", name, own);
}

std::wstring unusualLinetype(const KxDbLayerTableRecord& layer) {
  const KxString name = nameInDrawing(layer.linetypeObjectId());
  return name.compareNoCase(kKxDbContinuous) == 0 ? std::wstring() : std::wstring(name.view());
}

void listSettings(const KxDbEntity& entity) {
  if (!entity.color().isByLayer()) kxutPrintf(L"  Color: %s\n", colorText(entity.color()));
  const auto* layer = liveObject<KxDbLayerTableRecord>(entity.layerId());
  const std::wstring ofLayer = layer ? unusualLinetype(*layer) : std::wstring();
  const KxString own = nameInDrawing(entity.linetypeId());
  // A missing linetype name counts as ByLayer. The layer's own linetype is then named, unless it
  // is the continuous one, for which unusualLinetype gives an empty text.
  const bool isOfLayer = own.isEmpty() || own.compareNoCase(kKxDbByLayer) == 0;
  if (!isOfLayer) kxutPrintf(L"  Linetype: \"%s\"\n", own);
  if (isOfLayer && !ofLayer.empty()) kxutPrintf(L"  Linetype: \"%s\", of the layer\n", ofLayer);
  if (entity.linetypeScale() != 1) kxutPrintf(L"  Linetype scale: %g\n", entity.linetypeScale());
  if (entity.lineWeight() != KxDb::kLineWeightByLayer)
    kxutPrintf(L"  Lineweight: %s\n", lineWeightText(entity.lineWeight()));
  if (!entity.transparency().isByLayer())
    kxutPrintf(L"  Transparency: %s\n", transparencyText(entity.transparency()));
  if (const double thickness = thicknessOf(entity); thickness != 0)
    kxutPrintf(L"  Thickness: %s\n", shownLength(thickness));
  listNamed(L"Material", entity.materialId(), kKxDbByLayer);
  listNamed(L"Plot style", entity.plotStyleNameId(), plotStyleNormalNameStr);
}

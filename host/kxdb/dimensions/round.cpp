/*
 * Measures and draws the dimensions of round things: a radius, a diameter, and a radius whose line
 * starts at a substitute for a far centre. Macros define the classes and show their points to
 * visitors. The drawing methods share one pointer, a line with an arrow and the text at its
 * middle, and then lead a further line to a text that was moved outside.
 */
#include "kxdb/round_dimensions.h"

#include "host/kxdb/dimensions/parts.h"
#include "host/kxdb/dimensions/point_visiting.h"
#include "host/kxdb/file/member_walk.h"

KXDB_DEFINE(KxDbRadialDimension, KxDbDimension, L"DIMENSION", KXDB_RADIAL_DIMENSION_MEMBERS)
KXDB_DEFINE(KxDbDiametricDimension, KxDbDimension, L"DIMENSION", KXDB_DIAMETRIC_DIMENSION_MEMBERS)
KXDB_DEFINE(KxDbRadialDimensionLarge, KxDbDimension, L"LARGE_RADIAL_DIMENSION",
            KXDB_RADIAL_LARGE_DIMENSION_MEMBERS)
KXDB_VISIT_POINTS(KxDbRadialDimension, KXDB_RADIAL_DIMENSION_POINTS)
KXDB_VISIT_POINTS(KxDbDiametricDimension, KXDB_DIAMETRIC_DIMENSION_POINTS)
KXDB_VISIT_POINTS(KxDbRadialDimensionLarge, KXDB_RADIAL_LARGE_DIMENSION_POINTS)

namespace {

KxString marked(const wchar_t* mark, const KxString& value) {
  return KxString().format(L"%s%s", mark, value);
}

// The arrow points away from the start, and the text runs along the same line. From 0 to 10 it
// stands at 5.
void addPointer(const KxGePoint3d& from, const KxGePoint3d& tip, DimensionParts& parts) {
  parts.addLine(from, tip);
  parts.addArrow(tip, tip - from);
  parts.setText(from + (tip - from) * 0.5, tip - from);
}

// A text that stands outside of the arc hangs on the line to it.
void addWayToText(const KxDbDimension& dimension, const KxGePoint3d& center, const KxGePoint3d& tip,
                  DimensionParts& parts) {
  // Only a moved text gets this line, and only one farther from the centre than the tip: with
  // radius 5, a text at 8 does and one at 3 doesn't.
  const KxGePoint3d text = dimension.textPosition();
  if (!dimension.isUsingDefaultTextPosition() && text.distanceTo(center) > tip.distanceTo(center))
    parts.addLine(tip, text);
}

}  // namespace

double KxDbRadialDimension::measurement() const { return center().distanceTo(chordPoint()); }
KxString KxDbRadialDimension::measurementText() const {
  return marked(L"R", KxDbDimension::measurementText());
}
void KxDbRadialDimension::addParts(DimensionParts& parts) const {
  addPointer(center(), chordPoint(), parts);
  addWayToText(*this, center(), chordPoint(), parts);
}

double KxDbDiametricDimension::measurement() const { return chordPoint().distanceTo(farChordPoint()); }
KxString KxDbDiametricDimension::measurementText() const {
  return marked(L"\u00D8", KxDbDimension::measurementText());
}
void KxDbDiametricDimension::addParts(DimensionParts& parts) const {
  addPointer(farChordPoint(), chordPoint(), parts);
  // The pointer has an arrow only at the chord point, so the far end gets its own, which points
  // the other way.
  parts.addArrow(farChordPoint(), farChordPoint() - chordPoint());
  // No centre is kept here, so the middle between both points serves as one: -5 and 5 give 0.
  addWayToText(*this, farChordPoint() + (chordPoint() - farChordPoint()) * 0.5, chordPoint(), parts);
}

double KxDbRadialDimensionLarge::measurement() const { return center().distanceTo(chordPoint()); }
KxString KxDbRadialDimensionLarge::measurementText() const {
  return marked(L"R", KxDbDimension::measurementText());
}
// The line bends at the jog: one part from the override centre to it, then the pointer from it to
// the arc. The measurement and the test for an outside text still use the real centre.
void KxDbRadialDimensionLarge::addParts(DimensionParts& parts) const {
  parts.addLine(overrideCenter(), jogPoint());
  addPointer(jogPoint(), chordPoint(), parts);
  addWayToText(*this, center(), chordPoint(), parts);
}

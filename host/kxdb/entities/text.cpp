/*
 * Moves, aligns, draws and lists single-line text. A text keeps two points, its start and its
 * alignment point, and placeOf works out from the modes where the letters really go; drawing and
 * adjustAlignment both take their geometry from there. Transforming has to keep both points in
 * step, above all when a mirroring transform turns the text round to stay readable. The alignment
 * modes themselves come out of a transform unchanged.
 */
#include "kxdb/text.h"

#include <cmath>

#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/text/metrics.h"
#include "host/text/text_placing.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbText, KxDbEntity, L"TEXT", KXDB_TEXT_MEMBERS)

namespace {

// Where the text would start if it stood on the other side of its alignment point.
KxGePoint3d startBeyond(KxDbText& text, const TextFacing& facing) {
  // The modes are changed on the text itself only so that placeOf can measure with them, and are
  // put back before returning. Left and right change places while centre stays; modes beyond
  // kRight are left alone. Upward, top becomes bottom, and bottom or baseline becomes top.
  const int across = text.horizontalMode(), upward = text.verticalMode();
  if (facing.turnsAcross && across <= KxDbText::kRight) text.setHorizontalMode(KxDbText::kRight - across);
  if (facing.turnsUpward && upward != KxDbText::kVerticalMiddle)
    text.setVerticalMode(upward == KxDbText::kTop ? KxDbText::kBottom : KxDbText::kTop);
  const KxGePoint3d start = placeOf(text).start;
  text.setHorizontalMode(across);
  text.setVerticalMode(upward);
  return start;
}

}  // namespace

Kstx::ErrorStatus KxDbText::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  // Direction and both points are worked out from the old state, before the setters below
  // overwrite the normal and the rotation.
  const KxGeVector3d along =
      KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d{std::cos(rotation()), std::sin(rotation()), 0};
  const TextFacing facing = transformedText(transform, normal(), along);
  const KxGePoint3d start = transform * position(), aligned = transform * alignmentPoint();
  const bool isMirrored = facing.turnsAcross || facing.turnsUpward;
  const bool isAtPosition = horizontalMode() == kLeft && verticalMode() == kBaseline;
  setNormal(facing.normal);
  setRotation(angleInPlane(facing.direction, facing.normal));
  setHeight(height() * transform.scale());
  setAlignmentPoint(aligned);
  setPosition(start);
  if (!isMirrored) return Kstx::eOk;
  // Text between two points runs from one to the other, so turning it across only means exchanging
  // its ends.
  if (isBetweenTwoPoints(*this)) {
    if (facing.turnsAcross) setAlignmentPoint(start), setPosition(aligned);
    return Kstx::eOk;
  }
  // Left baseline text has its place in the start point alone. Lending that point to the alignment
  // lets startBeyond measure the other modes from it. If such a text is 4 long and starts at x =
  // 10 along the x axis, turning it across measures it as right aligned at 10, and it then starts
  // at 6.
  if (isAtPosition) setAlignmentPoint(start);
  const KxGePoint3d beyond = startBeyond(*this, facing);
  // The modes are back to their old values here, so placeOf gives the start that they yield now.
  // Shifting the alignment point by the difference makes the same justification lead to the new
  // start.
  setAlignmentPoint(isAtPosition ? aligned : aligned + (beyond - placeOf(*this).start));
  return setPosition(beyond);
}

Kstx::ErrorStatus KxDbText::adjustAlignment(const KxDbDatabase*) {
  // Taken once before the setters, since each of them changes what placeOf would answer.
  const TextPlace place = placeOf(*this);
  const KxGeVector3d zero = normal().perpVector();
  // Only between two points does the direction come from the points; otherwise the kept rotation
  // holds.
  if (isBetweenTwoPoints(*this)) setRotation(zero.angleTo(place.direction, normal()));
  setHeight(place.height);
  setWidthFactor(place.widthFactor);
  return setPosition(place.start);
}

bool KxDbText::subWorldDraw(KxGiWorldDraw* draw) {
  const TextPlace place = placeOf(*this);
  const KxGeVector3d y = normal().crossProduct(place.direction);
  // About the point where it is aligned, so that the text stands on the other side of it.
  const bool isAtPosition =
      isBetweenTwoPoints(*this) || (horizontalMode() == kLeft && verticalMode() == kBaseline);
  // A frame with its origin at the aligned point and its x axis along the text. The product below
  // goes into this frame, flips there and comes back, so that point stays where it is.
  const KxGeMatrix3d plane =
      KxGeMatrix3d::alignment(isAtPosition ? position() : alignmentPoint(), place.direction, y, normal());
  KxGeMatrix3d mirror;
  if (isMirroredInX()) mirror.entry[0][0] = -1;
  if (isMirroredInY()) mirror.entry[1][1] = -1;
  const KxGiModelTransform mirrored(draw->geometry(), plane * mirror * plane.inverse());
  draw->geometry().text(place.start, normal(), place.direction, place.height, place.widthFactor, oblique(),
                        shownText());
  return true;
}

namespace {

std::wstring justificationOf(const KxDbText& text) {
  constexpr const wchar_t* kUp[] = {L"", L"bottom ", L"middle ", L"top "};
  constexpr const wchar_t* kAcross[] = {L"left", L"centre", L"right", L"aligned", L"middle", L"fit"};
  // A mode outside the table is shown as a question mark instead of being read past its end.
  // Vertical 3 with horizontal 1 gives "top centre"; baseline adds no word, so plain text is just
  // "left".
  const auto named = [](const auto& names, int mode) {
    return mode >= 0 && mode < static_cast<int>(std::size(names)) ? names[mode] : L"?";
  };
  return std::wstring(named(kUp, text.verticalMode())) + named(kAcross, text.horizontalMode());
}

}  // namespace

void KxDbText::list() const {
  KxDbEntity::list();
  listPoint(L"start point", position());
  kxutPrintf(L"  height %s\n  rotation %s\n  justification %s\n  text: %s\n", shownLength(height()),
             shownRotation(normal(), rotation()), justificationOf(*this), lettersOf(textString().view()));
}

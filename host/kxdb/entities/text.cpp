#include "kxdb/text.h"

#include <cmath>

#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/member_walk.h"
#include "host/text/text_placing.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbText, KxDbEntity, L"TEXT", KXDB_TEXT_MEMBERS)

Kstx::ErrorStatus KxDbText::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const Facing facing = transformed(transform, {normal(), rotation()});
  setNormal(facing.normal);
  setRotation(facing.rotation);
  setHeight(height() * transform.scale());
  setAlignmentPoint(transform * alignmentPoint());
  return setPosition(transform * position());
}

Kstx::ErrorStatus KxDbText::adjustAlignment(const KxDbDatabase*) {
  const TextPlace place = placeOf(*this);
  const KxGeVector3d zero = normal().perpVector();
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
             shownAngle(rotation()), justificationOf(*this), textString());
}

/*
 * Finds curves without length and texts without visible contents in a block and adds them to the
 * engine's items. Both collectors hand a test to uselessIn, which opens the entities of the block
 * one after the other and returns the ids that pass. The collectors then call addItem for each id
 * and return how many there were. Nothing is erased here.
 */
#include <cmath>

#include "access/locked_layer.h"
#include "kxdb/block.h"
#include "kxdb/mtext.h"
#include "kxdb/other_curves.h"
#include "kxdb/text.h"
#include "maintenance/purge/purge_engine.h"

namespace {

// A distance that can't be determined counts as a length, so a failing call keeps the curve out of
// the purge.
bool hasNoLengthUpTo(const KxDbCurve& curve, double param) {
  constexpr double kNothing = 1e-8;
  double distance = -1;
  return curve.getDistAtParam(param, distance) == Kstx::eOk && std::abs(distance) <= kNothing;
}

bool isZeroLength(const KxDbCurve& curve) {
  // A spline passes only if each control point after the first lies on the curve and at no
  // distance from its start. Other curves are measured once, at their end.
  if (curve.isKindOf(KxDbSpline::desc())) {
    const KxArray<KxGePoint3d> points = static_cast<const KxDbSpline&>(curve).controlPoints();
    double param = 0;
    for (int i = 1; i < points.length(); ++i)
      if (curve.getParamAtPoint(points[i], param) != Kstx::eOk || !hasNoLengthUpTo(curve, param)) return false;
    return true;
  }
  double end = 0;
  return curve.getEndParam(end) == Kstx::eOk && hasNoLengthUpTo(curve, end);
}

// The text to take away must not be empty: every text starts with an empty one, and the loop would
// not end.
std::wstring_view withoutLeading(std::wstring_view text, std::wstring_view what) {
  while (text.starts_with(what)) text.remove_prefix(what.size());
  return text;
}

// A field may get its value yet.
bool isEmptyText(const KxDbEntity& entity) {
  if (entity.hasFields()) return false;
  // isA asks for the exact class, so an object of a class derived from these two never counts as
  // empty text.
  if (entity.isA() == KxDbText::desc())
    return withoutLeading(static_cast<const KxDbText&>(entity).textString().view(), L" ").empty();
  if (entity.isA() != KxDbMText::desc()) return false;
  const KxString contents = static_cast<const KxDbMText&>(entity).contents();
  // Spaces go first and paragraph breaks after them: two spaces and \P\P leave nothing, but \P, a
  // space and \P leave the space and the second \P, which counts as text.
  return withoutLeading(withoutLeading(contents.view(), L" "), L"\\P").empty();
}

// Those that may be erased and that the test finds useless.
template <typename Test>
KxArray<KxDbObjectId> uselessIn(KxDbObjectId blockId, Test isUseless) {
  KxArray<KxDbObjectId> found;
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockId);
  if (!block) return found;
  for (const KxDbObjectId& id : block->entityIds()) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (entity && isUseless(*entity) && !isLayerLocked(entity->layerId())) found.append(id);
  }
  return found;
}

}  // namespace

int PurgeEngine::collectZeroLength(KxDbObjectId block) {
  const auto found = uselessIn(block, [](const KxDbEntity& entity) {
    return entity.isKindOf(KxDbCurve::desc()) && isZeroLength(static_cast<const KxDbCurve&>(entity));
  });
  for (const KxDbObjectId& id : found) addItem(kPurgeZeroLength, {}, id);
  return found.length();
}

int PurgeEngine::collectEmptyText(KxDbObjectId block) {
  const auto found = uselessIn(block, isEmptyText);
  for (const KxDbObjectId& id : found) addItem(kPurgeEmptyTexts, {}, id);
  return found.length();
}

/*
 * Collects the points that belong to a text besides its letters, from the entity and from the
 * picture in which it was just drawn.
 */
#include "host/kxgi/text_points.h"

#include "host/kxgi/picture.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"

static std::vector<KxGePoint3d> placesOf(const KxDbEntity& entity) {
  if (entity.isKindOf(KxDbMText::desc())) return {static_cast<const KxDbMText&>(entity).location()};
  if (!entity.isKindOf(KxDbText::desc())) return {};
  const auto& text = static_cast<const KxDbText&>(entity);
  // Left on the base line, only the position counts.
  const bool isAligned =
      text.horizontalMode() != KxDbText::kLeft || text.verticalMode() != KxDbText::kBaseline;
  return isAligned ? std::vector{text.position(), text.alignmentPoint()} : std::vector{text.position()};
}

std::vector<KxGePoint3d> pointsOfText(const KxDbEntity& entity, const Picture& drawn,
                                      const KxGeMatrix3d& toWorld) {
  if (drawn.elements().empty() || drawn.texts().empty()) return {};
  std::vector<KxGePoint3d> points = placesOf(entity);
  for (KxGePoint3d& point : points) point = toWorld * point;
  // Added after the loop because it is in world coordinates already; being transformed again would
  // misplace it. Other entities have no points and stay without.
  if (!points.empty()) points.push_back(drawn.texts().front().start);
  return points;
}

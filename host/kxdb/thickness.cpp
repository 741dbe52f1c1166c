#include "host/kxdb/thickness.h"

#include "kxdb/arc.h"
#include "kxdb/curves.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "kxdb/solid.h"
#include "kxdb/text.h"
#include "kxdb/vertex_polylines.h"

namespace {

struct Row {
  KxRxClass* (*entityClass)();
  double (*get)(const KxDbEntity&);
  void (*set)(KxDbEntity&, double);
};

template <typename Entity>
constexpr Row kOf{Entity::desc,
                  [](const KxDbEntity& entity) { return static_cast<const Entity&>(entity).thickness(); },
                  [](KxDbEntity& entity, double value) { static_cast<Entity&>(entity).setThickness(value); }};

constexpr Row kTable[] = {kOf<KxDbLine>,     kOf<KxDbCircle>,     kOf<KxDbArc>,
                          kOf<KxDbPolyline>, kOf<KxDb2dPolyline>, kOf<KxDbPoint>,
                          kOf<KxDbText>,     kOf<KxDbSolid>,      kOf<KxDbShape>};

const Row* rowOf(const KxDbEntity& entity) {
  for (const Row& row : kTable)
    if (entity.isKindOf(row.entityClass())) return &row;
  return nullptr;
}

}  // namespace

double thicknessOf(const KxDbEntity& entity) {
  const Row* row = rowOf(entity);
  return row ? row->get(entity) : 0;
}

void setThicknessOf(KxDbEntity& entity, double thickness) {
  if (const Row* row = rowOf(entity)) row->set(entity, thickness);
}

/*
 * Registers the classes of view and viewport records and their tables, relates the six
 * orthographic views to their axes, and finds the active model space viewports. Both directions of
 * the orthographic lookup use kSides: from a side to its axes, and from a view direction back to a
 * side. Active viewports are recognised by the name of their record, which several records can
 * share.
 */
#include "host/kxdb/view_records.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/member_walk.h"
#include "kxdb/database.h"

KXDB_DEFINE_ABSTRACT(KxDbAbstractViewTableRecord, KxDbSymbolTableRecord, KXDB_VIEW_RECORD_MEMBERS)
KXDB_DEFINE(KxDbViewportTableRecord, KxDbAbstractViewTableRecord, L"VPORT", KXDB_VIEWPORT_RECORD_MEMBERS)
KXDB_DEFINE(KxDbViewportTable, KxDbSymbolTable, nullptr, KXDB_VIEWPORT_TABLE_MEMBERS)
KXDB_DEFINE(KxDbViewTableRecord, KxDbAbstractViewTableRecord, L"VIEW", KXDB_NAMED_VIEW_MEMBERS)
KXRX_DEFINE(KxDbViewTable, KxDbSymbolTable, nullptr)

const KxRxClass* KxDbViewTable::recordClass() const { return KxDbViewTableRecord::desc(); }
const KxRxClass* KxDbViewportTable::recordClass() const { return KxDbViewportTableRecord::desc(); }

namespace {

constexpr struct {
  KxDb::OrthographicView side;
  KxGeVector3d xAxis, yAxis;
} kSides[] = {{KxDb::kTopView, {1, 0, 0}, {0, 1, 0}},   {KxDb::kBottomView, {-1, 0, 0}, {0, 1, 0}},
              {KxDb::kFrontView, {1, 0, 0}, {0, 0, 1}}, {KxDb::kBackView, {-1, 0, 0}, {0, 0, 1}},
              {KxDb::kLeftView, {0, -1, 0}, {0, 0, 1}}, {KxDb::kRightView, {0, 1, 0}, {0, 0, 1}}};

bool isActive(const KxDbViewportTableRecord* record) {
  return record && record->getName().compareNoCase(viewportActiveNameStr) == 0;
}

}  // namespace

void kxdbOrthographicAxes(KxDb::OrthographicView side, KxGeVector3d& xAxis, KxGeVector3d& yAxis) {
  // A side that isn't in kSides keeps these world axes.
  xAxis = KxGeVector3d::kXAxis;
  yAxis = KxGeVector3d::kYAxis;
  for (const auto& known : kSides) {
    if (known.side != side) continue;
    xAxis = known.xAxis;
    yAxis = known.yAxis;
  }
}

bool KxDbAbstractViewTableRecord::isViewOrthographic(KxDb::OrthographicView& side) const {
  side = KxDb::kNonOrthoView;
  for (const auto& known : kSides)
    if ((viewDirection().normal() - known.xAxis.crossProduct(known.yAxis)).isZeroLength()) side = known.side;
  return side != KxDb::kNonOrthoView;
}

KxArray<KxDbObjectId> activeViewports(const KxDbDatabase& database) {
  KxArray<KxDbObjectId> active;
  const auto* table = liveObject<KxDbViewportTable>(database.symbolTableId(KxDbViewportTable::desc()));
  if (!table) return active;
  for (const KxDbObjectId& id : table->recordIds())
    if (isActive(liveObject<KxDbViewportTableRecord>(id))) active.append(id);
  return active;
}

KxDbObjectId kxdbGetCurVportTableRecordId(const KxDbDatabase* database) {
  if (!database) return {};
  const auto* table = liveObject<KxDbViewportTable>(database->symbolTableId(KxDbViewportTable::desc()));
  // The table's own choice counts only while that record still bears the active name; otherwise
  // the first active one in table order is taken, or a null id if there is none.
  if (table && isActive(liveObject<KxDbViewportTableRecord>(table->activeRecord())))
    return table->activeRecord();
  const KxArray<KxDbObjectId> active = activeViewports(*database);
  return active.isEmpty() ? KxDbObjectId() : active[0];
}

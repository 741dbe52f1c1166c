#include "kxdb/view_records.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/member_walk.h"
#include "kxdb/database.h"
#include "kxdb/viewport.h"

KXDB_DEFINE_ABSTRACT(KxDbAbstractViewTableRecord, KxDbSymbolTableRecord, KXDB_VIEW_RECORD_MEMBERS)
KXDB_DEFINE(KxDbViewportTableRecord, KxDbAbstractViewTableRecord, L"VPORT", KXDB_VIEWPORT_RECORD_MEMBERS)
KXRX_DEFINE(KxDbViewportTable, KxDbSymbolTable, nullptr)
KXDB_DEFINE(KxDbViewport, KxDbEntity, L"VIEWPORT", KXDB_VIEWPORT_MEMBERS)

const KxRxClass* KxDbViewportTable::recordClass() const { return KxDbViewportTableRecord::desc(); }

bool KxDbAbstractViewTableRecord::isViewOrthographic(KxDb::OrthographicView& side) const {
  const struct {
    KxGeVector3d from;
    KxDb::OrthographicView side;
  } kSides[] = {{{0, 0, 1}, KxDb::kTopView},  {{0, 0, -1}, KxDb::kBottomView}, {{0, -1, 0}, KxDb::kFrontView},
                {{0, 1, 0}, KxDb::kBackView}, {{-1, 0, 0}, KxDb::kLeftView},   {{1, 0, 0}, KxDb::kRightView}};
  side = KxDb::kNonOrthoView;
  for (const auto& known : kSides)
    if ((viewDirection().normal() - known.from).isZeroLength()) side = known.side;
  return side != KxDb::kNonOrthoView;
}

KxDbObjectId kxdbGetCurVportTableRecordId(const KxDbDatabase* database) {
  KxDbObjectId id;
  const auto* table =
      database ? liveObject<KxDbSymbolTable>(database->symbolTableId(KxDbViewportTable::desc())) : nullptr;
  if (table) table->getIdAt(viewportActiveNameStr, id);
  return id;
}

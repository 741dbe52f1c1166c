/*
 * Finds the table whose cell the user means with a click, or ends the edit when there is none.
 * pickTableAt narrows the tables near the point to those with a fragment there, asks the host what
 * a pick would choose, and rules out grips and objects that lie above. Only then is the last
 * remaining table tested for a cell.
 */
#include "tables/editor/tables_under_click.h"

#include "access/host_access.h"
#include "access/owned.h"
#include "access/preselection.h"
#include "access/selected_objects.h"
#include "access/variables.h"
#include "kxcore/coordinates.h"
#include "kxcore/host_ui.h"
#include "kxcore/regeneration.h"
#include "tables/cells/cell_picking.h"
#include "tables/cells/cell_queries.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/selected_tables.h"

namespace {

// The host doesn't mark what is only looked up.
class WithoutPickPreview {
 public:
  // A positive setting is negated for the lifetime of this object and put back at its end: 2
  // becomes -2, then 2 again. Without a host object before_ is 0, so ui_ is never used.
  WithoutPickPreview() : ui_(getHostUiObject()), before_(ui_ ? ui_->pickPreview() : short{0}) {
    if (before_ > 0) ui_->setPickPreview(static_cast<short>(-before_));
  }
  ~WithoutPickPreview() {
    if (before_ > 0) ui_->setPickPreview(before_);
  }
  WithoutPickPreview(const WithoutPickPreview&) = delete;
  WithoutPickPreview& operator=(const WithoutPickPreview&) = delete;

 private:
  CVrHostUi* ui_;
  const short before_;
};

bool isTable(KxDbObjectId id) { return id.objectClass() == KxDbTable::desc(); }

// What the host would choose with a pick there.
struct Pick {
  bool hitsSomething = false;
  bool isOther = false;  // something that lies above the tables
};

Pick pickAt(const KxGePoint3d& point) {
  const WithoutPickPreview preview;
  SelectionSet picked;
  const KxGePoint3d inUcs = kxdbWcs2Ucs(point);
  if (kxedSSGet(nullptr, &inUcs, nullptr, nullptr, picked.name) != RTNORM) return {};
  const KxArray<KxDbObjectId> chosen = preselectedObjects();
  KxDbObjectId table, entity;
  // Stops at the first table that is already chosen, or at the first table at all when nothing is
  // chosen. Without such a match the last table found stays, and without any table the last
  // object.
  for (const KxDbObjectId& id : objectsOf(picked.name)) {
    entity = id;
    if (isTable(id)) table = id;
    if (isTable(id) && (chosen.isEmpty() || chosen.contains(id))) break;
  }
  const KxDbObjectId meant = table.isNull() ? entity : table;
  Pick pick{true,
            !(table.isNull() ? isTableFirstAmongAtPoint(point, meant) : isTableFirstAtPoint(point, meant))};
  constexpr int kUnmark = 4;
  if (pick.isOther) kxedRedraw(meant, kUnmark);
  return pick;
}

KxArray<KxDbObjectId> withFragmentAt(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& point) {
  KxArray<KxDbObjectId> tables;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbTable> table(id);
    int fragment = 0;
    if (table && isTable(id) && pickTableFragment(*table, point, fragment)) tables.append(id);
  }
  return tables;
}

bool isOnCell(KxDbObjectId id, const KxGePoint3d& point, CellHitMode mode) {
  const KxDbObjectPointer<KxDbTable> table(id);
  KxGePoint3d onScreen = vrtfWorld2Screen(nullptr, nullptr) * point;
  // The hit test works on the flat screen, so the depth of the point is dropped.
  onScreen.z = 0;
  return table && hitTestTableCell(*table, onScreen, mode).isInCell();
}

}  // namespace

std::optional<KxDbObjectId> pickTableAt(CKxTableMsgFilter& filter, const KxGePoint3d& point) {
  const KxArray<KxDbObjectId> near = tablesNear(point), tables = withFragmentAt(near, point);
  // With no table near, the host isn't asked, and the default Pick says that nothing was hit.
  const Pick pick = near.isEmpty() ? Pick() : pickAt(point);
  if (!pick.isOther && !tables.isEmpty() && !isGripAt(point)) {
    // Borders take precedence only when the pick hit something and no edit is active.
    const CellHitMode mode =
        pick.hitsSomething && !filter.isEditActive ? CellHitMode::BordersFirst : CellHitMode::Cells;
    if (isOnCell(tables.last(), point, mode)) return tables.last();
  }
  const bool choosesOthers = integerVariable(L"PICKAUTO").value_or(0) != 0;
  // With PICKAUTO switched on, every point that yields no cell gets here. With 0, or when it can't
  // be read, the pick must have hit something with nothing above it.
  if (choosesOthers || (pick.hitsSomething && !pick.isOther)) filter.endTableEdit(true);
  return std::nullopt;
}

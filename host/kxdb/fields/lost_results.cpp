#include "host/kxdb/fields/lost_results.h"

#include <map>
#include <set>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/short_number.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/successors.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxgi/entity_boxes.h"
#include "kxcore/coordinates.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

using Formulas = std::set<KxDbObjectId>;

struct KnownLostResults {
  Formulas formulas;  // of all drawings
};

Formulas lostResultsIn(const KxDbDatabase& drawing) {
  Formulas lost;
  for (const KxDbObjectId id : drawing.state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    if (field && field->evaluatorId() == kFormulaEvaluator && hasNoResult(*field) &&
        !isGone(objectWithField(*field)))
      lost.insert(id);
  }
  return lost;
}

// Replaces what was known of the drawing.
void know(const KxDbDatabase& drawing, const Formulas& lost) {
  Formulas& known = Host::current().part<KnownLostResults>().formulas;
  std::erase_if(known, [&](KxDbObjectId id) { return !id.isValid() || id.database() == &drawing; });
  known.insert(lost.begin(), lost.end());
}

// Such as D2:D4, D9; column by column.
std::wstring cellsWith(const Formulas& cellFields, const KxDbTable& table) {
  std::set<std::pair<int, int>> places;
  for (const KxDbTableCell& cell : table.cells())
    for (const KxDbCellContent& content : cell.contents)
      if (cellFields.contains(content.field)) places.emplace(cell.column, cell.row);
  std::vector<KxCellRange> ranges;
  for (const auto& [column, row] : places) addCells(ranges, {row, column, row, column});
  std::wstring names;
  for (const KxCellRange& range : ranges) {
    const std::wstring first = cellName(range.topRow, range.leftColumn),
                       last = cellName(range.bottomRow, range.rightColumn);
    names += (names.empty() ? L"" : L", ") + (first == last ? first : first + L":" + last);
  }
  return names;
}

std::wstring placeIn(const KxDbDatabase& drawing, const KxGePoint3d& point) {
  KxGeMatrix3d fromUser;
  kxdbUcsMatrix(fromUser, &drawing);
  const KxGePoint3d at = fromUser.inverse() * point;
  return shortNumber(at.x) + L"," + shortNumber(at.y);
}

}  // namespace

void noteLostResults(const KxDbDatabase& drawing) { know(drawing, lostResultsIn(drawing)); }

void tellOfLostResults(const KxDbDatabase& drawing) {
  const Formulas lost = lostResultsIn(drawing), known = Host::current().part<KnownLostResults>().formulas;
  know(drawing, lost);
  std::map<KxDbObjectId, Formulas> fieldsOfObjects;
  for (const KxDbObjectId id : lost)
    if (const auto* field = liveObject<KxDbField>(id); !known.contains(id))
      fieldsOfObjects[objectWithField(*field)].insert(outermostField(*field)->objectId());
  for (const auto& [id, fields] : fieldsOfObjects)
    if (const auto* table = liveObject<KxDbTable>(id))
      kxutComplain(L"Saved without a result: %s of the table at %s.\n", cellsWith(fields, *table),
                   placeIn(drawing, table->position()));
    else
      kxutComplain(L"Saved without a result: a formula in the text at %s.\n",
                   placeIn(drawing, EntityBoxes::of(id).least));
}

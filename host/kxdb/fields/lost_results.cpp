/*
 * Compares the formulas without a result with those known from the last look at the drawing, and
 * complains of the ones that have come since. What is known lies in one part of the host, shared
 * by the drawings, and each look replaces the entries of its own drawing there. Opening takes such
 * a look and drops the answer, single results are noted in between, and saving tells the
 * difference.
 */
#include "host/kxdb/fields/lost_results.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/short_number.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/fields/waiting_formulas.h"
#include "host/kxdb/gone_objects.h"
#include "host/kxgi/entity_boxes.h"
#include "kxcore/coordinates.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

// Of one drawing or several. Present is what had a result at any time since it was opened or saved.
struct KnownResults {
  FormulaFields lost, present;
};

KnownResults resultsIn(const KxDbDatabase& drawing) {
  KnownResults results;
  for (const KxDbObjectId id : drawing.state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    if (field && field->evaluatorId() == kFormulaEvaluator && !isGone(objectWithField(*field)))
      (hasNoResult(*field) ? results.lost : results.present).insert(id);
  }
  return results;
}

// Replaces what was known of the drawing, and answers the formulas that have lost their results since then. A
// new one whose cells are still empty is none of these.
FormulaFields newlyLost(const KxDbDatabase& drawing) {
  // A reference to the shared part: it must be read for the comparison before the end of this
  // function overwrites it.
  KnownResults& known = Host::current().part<KnownResults>();
  KnownResults now = resultsIn(drawing);
  const FormulaFields waiting = waitingForNumbers(now.lost);
  // Such a formula isn't remembered as lost either. It counts as new at the next look, and is told
  // of then if its cells are filled and it still has no result.
  std::erase_if(now.lost, [&](KxDbObjectId id) {
    return waiting.contains(id) && !known.lost.contains(id) && !known.present.contains(id);
  });
  FormulaFields others;
  // If a was lost before and a and b are lost now, the answer is b. Both sets have to be sorted
  // alike for this.
  std::set_difference(now.lost.begin(), now.lost.end(), known.lost.begin(), known.lost.end(),
                      std::inserter(others, others.end()));
  for (const auto& [all, own] :
       {std::pair(&known.lost, &now.lost), std::pair(&known.present, &now.present)}) {
    // Entries of other drawings stay, while ids that have become invalid go along with those of
    // this one.
    std::erase_if(*all, [&](KxDbObjectId id) { return !id.isValid() || id.database() == &drawing; });
    all->insert(own->begin(), own->end());
  }
  return others;
}

// Such as D2:D4, D9; column by column.
std::wstring cellsWith(const FormulaFields& cellFields, const KxDbTable& table) {
  // The column comes first in the pair, so that cells below each other follow one another and can
  // grow into one range.
  std::set<std::pair<int, int>> places;
  for (const KxDbTableCell& cell : table.cells())
    for (const KxDbCellContent& content : cell.contents)
      if (cellFields.contains(content.field)) places.emplace(cell.column, cell.row);
  std::vector<KxCellRange> ranges;
  for (const auto& [column, row] : places) addCells(ranges, {row, column, row, column});
  std::wstring names;
  for (const KxCellRange& range : ranges) {
    const bool isSingle = range.topRow == range.bottomRow && range.leftColumn == range.rightColumn;
    names += (names.empty() ? L"" : L", ") +
             (isSingle ? cellName(range.topRow, range.leftColumn) : rangeName(range));
  }
  return names;
}

std::wstring placeIn(const KxDbDatabase& drawing, const KxGePoint3d& point) {
  KxGeMatrix3d fromUser;
  kxdbUcsMatrix(fromUser, &drawing);
  // The matrix leads from user coordinates to those of the drawing, so its inverse gives the
  // numbers that the user sees.
  const KxGePoint3d at = fromUser.inverse() * point;
  return shortNumber(at.x) + L"," + shortNumber(at.y);
}

}  // namespace

void noteLostResults(const KxDbDatabase& drawing) { newlyLost(drawing); }

void noteResult(const KxDbField& field) {
  if (field.evaluatorId() != kFormulaEvaluator || hasNoResult(field)) return;
  KnownResults& known = Host::current().part<KnownResults>();
  // Leaving the lost ones matters as much as joining the present: a formula that loses this result
  // again is news, even if it had none when the drawing was opened.
  known.lost.erase(field.objectId());
  known.present.insert(field.objectId());
}

void tellOfLostResults(const KxDbDatabase& drawing) {
  // Grouped by object, so that a table with many such cells gets one message.
  std::map<KxDbObjectId, FormulaFields> fieldsOfObjects;
  for (const KxDbObjectId id : newlyLost(drawing)) {
    // The id needs no test, since newlyLost has just found it among living fields.
    const auto& field = *liveObject<KxDbField>(id);
    // Cells know the outermost field in them, and cellsWith compares with that one, not with the
    // formula inside.
    fieldsOfObjects[objectWithField(field)].insert(outermostField(field)->objectId());
  }
  for (const auto& [id, fields] : fieldsOfObjects)
    if (const auto* table = liveObject<KxDbTable>(id))
      kxutComplain(L"Saved without a result: %s of the table at %s.\n", cellsWith(fields, *table),
                   placeIn(drawing, table->position()));
    else
      kxutComplain(L"Saved without a result: a formula in the text at %s.\n",
                   placeIn(drawing, EntityBoxes::of(id).least));
}

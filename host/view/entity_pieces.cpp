/*
 * Shows an entity to a test piece by piece and stops at the first piece that passes. A table whose
 * row boxes are known comes as its lines and then one row of cells at a time; anything else is
 * drawn whole.
 */
#include "host/view/entity_pieces.h"

#include "host/kxdb/drawings.h"
#include "host/kxgi/table_reach.h"

namespace {

using PieceTest = std::function<bool(Picture& piece)>;

// Its lines come first: they are found soonest, and nearly everywhere.
bool isAnyPieceOf(KxDbTable& table, const TableReach& rows, const KxGsView& view, const BoxTest& matters,
                  const PieceTest& passes) {
  Picture lines(view);
  // Refuses every row, so that drawing the table yields its lines without cells.
  TableRows noCells(table, [](const auto&, const auto&, int) { return false; });
  lines.draw(noCells);
  if (passes(lines)) return true;
  const RowTest isWanted = matters ? rows.rowsWithin(table, matters) : RowTest();
  for (const TableGrid::Fragment& fragment : table.grid().fragments)
    for (const TableGrid::Band& band : fragment.bands)
      for (int row = band.first; row <= band.last; ++row) {
        if (isWanted && !isWanted(fragment, band, row)) continue;
        // A new picture for each row, so that the test sees that row alone.
        Picture cells(view);
        TablePicture(table, cells).drawCells(fragment.offset, band, row);
        if (passes(cells)) return true;
      }
  return false;
}

}  // namespace

bool isAnyPiece(KxDbObjectId id, const KxGsView& view, const BoxTest& matters, const PieceTest& passes) {
  auto* table = liveObject<KxDbTable>(id);
  if (const TableReach* rows = table ? EntityBoxes::of(*table->database()).rowsOf(*table) : nullptr)
    return isAnyPieceOf(*table, *rows, view, matters, passes);
  Picture whole(view);
  whole.draw(*liveObject<KxDbEntity>(id));
  return passes(whole);
}

/*
 * Finds the rows of a table that have to be measured again, by comparing it with a kept look:
 * where its rows stood, what its fields showed and the number of the drawing's looks. findUnsure
 * leaves the present field texts in now_, and keep(table) stores them, so it has to follow once
 * the unsure rows have grown. The look before the last change of columns stays in before_, where
 * lookLike finds it again.
 */
#include "host/kxdb/entities/fitting_rows.h"

#include <algorithm>
#include <utility>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxgi/entity_boxes.h"
#include "kxdb/database.h"

namespace {

// None for a table that stands in no drawing: nobody tells it of changed styles.
unsigned looksAround(const KxDbTable& table) {
  return table.database() ? EntityBoxes::of(*table.database()).looks() : 0;
}

unsigned fieldLooksAround(const KxDbTable& table) {
  return table.database() ? table.database()->state().fieldLooks : 0;
}

// New rows at the end or changed ones don't matter here, only moved ones: none in the middle of 0,
// none, 2 is in place, while 0, 2 isn't.
bool areInPlace(const std::vector<int>& earlier) {
  for (std::size_t row = 0; row < earlier.size(); ++row)
    if (earlier[row] != EarlierRows::kNone && static_cast<std::size_t>(earlier[row]) != row) return false;
  return true;
}

std::vector<bool> changedRows(const std::vector<int>& earlier) {
  std::vector<bool> changed(earlier.size());
  for (std::size_t row = 0; row < earlier.size(); ++row) changed[row] = earlier[row] == EarlierRows::kNone;
  return changed;
}

}  // namespace

// While no field may show something else, only the texts of changed rows are looked at.
std::vector<bool> FittingRows::findUnsure(const KxDbTable& table) {
  Look& look = lookLike(*this, table);
  const std::vector<int> earlier = sureRows(table, look);
  Known& known = look.known;
  now_ = {{}, {}, fieldLooksAround(table)};
  // The old count is set to 0 because its texts may be moved out below, so the look is used up
  // until keep stores a new one. Moved rows need the long way too, as the texts are kept by row
  // number.
  if (std::exchange(known.fieldLooks, 0) != now_.fieldLooks || !areInPlace(earlier)) {
    now_.fieldTexts = fieldTexts(table);
    return unsureRows(earlier, known.fieldTexts, now_.fieldTexts);
  }
  const std::vector<bool> changed = changedRows(earlier);
  now_.fieldTexts = std::exchange(known.fieldTexts, {});
  // Rows that the table no longer has would be looked up beyond the end of changed in the next
  // step.
  now_.fieldTexts.erase(now_.fieldTexts.lower_bound(table.numRows()), now_.fieldTexts.end());
  std::erase_if(now_.fieldTexts,
                [&](const auto& row) { return changed[static_cast<std::size_t>(row.first)]; });
  // merge leaves rows alone that have an entry already, which is why those of changed rows had to
  // be erased first.
  now_.fieldTexts.merge(fieldTexts(table, &changed));
  return changed;
}

void FittingRows::keep(const KxDbTable& table) { keep(table, std::exchange(now_, {})); }

// Where each row stood that is as it was when it had room.
std::vector<int> FittingRows::sureRows(const KxDbTable& table, const Look& look) {
  const auto& [rows, known, drawing] = look;
  // With another number of looks the room of every row is in doubt, even if its cells are the
  // same.
  if (drawing == 0 || drawing != looksAround(table))
    return std::vector<int>(static_cast<std::size_t>(table.numRows()), EarlierRows::kNone);
  std::vector<int> earlier = rows.find(table);
  for (int& row : earlier)
    if (row != EarlierRows::kNone && !known.unsure.empty() && known.unsure[static_cast<std::size_t>(row)])
      row = EarlierRows::kNone;
  return earlier;
}

// Also those whose fields show other texts than then.
std::vector<bool> FittingRows::unsureRows(const std::vector<int>& earlier, const FieldTexts& known,
                                          const FieldTexts& now) {
  std::vector<bool> unsure = changedRows(earlier);
  for (const auto& [row, texts] : now) {
    const auto number = static_cast<std::size_t>(row);
    if (unsure[number]) continue;
    // Here the row has an earlier place, since rows without one are unsure already and were
    // skipped.
    const auto before = known.find(earlier[number]);
    unsure[number] = before == known.end() || before->second != texts;
  }
  return unsure;
}

void FittingRows::keep(const KxDbTable& table, Known known) {
  const unsigned drawing = looksAround(table);
  if (drawing == 0) return;
  // Has to come before last_ is overwritten. With the same columns before_ stays as it is.
  if (!last_.rows.isLaidOutLike(table)) before_ = std::move(last_);
  last_.rows.keep(table);
  last_.known = std::move(known);
  last_.drawing = drawing;
}

FittingRows::Known FittingRows::knownAfter(const KxDbTable& table, int column, int count) const {
  // The first column that stays behind the place: taking out 3 at column 2 gives 5, while putting
  // some in gives 2 itself.
  const int next = column + std::max(0, -count);
  const Look& look = lookLike(*this, table);
  const FieldTexts now = fieldTexts(table);
  Known known{unsureRows(sureRows(table, look), look.known.fieldTexts, now), {}, 0};
  // A merged block that reaches across the place, or into the columns taken out, gets another
  // width, so all of its rows become unsure.
  for (const KxCellRange& block : table.merges())
    if (block.leftColumn < next && block.rightColumn >= column)
      std::fill(known.unsure.begin() + block.topRow, known.unsure.begin() + block.bottomRow + 1, true);
  for (const auto& [row, texts] : now)
    for (const auto& [place, text] : texts)
      if (place < column || place >= next)
        known.fieldTexts[row][place < column ? place : place + count] = text;
  return known;
}

FittingRows::FieldTexts FittingRows::fieldTexts(const KxDbTable& table, const std::vector<bool>* rows) {
  FieldTexts texts;
  for (const KxDbTableCell& cell : table.cells()) {
    if (rows && !(*rows)[static_cast<std::size_t>(cell.row)]) continue;
    for (int i = 0; i < cell.contents.length(); ++i)
      if (!cell.contents[i].field.isNull())
        texts[cell.row][cell.column].push_back(cellContents(table, cell.row, cell.column, i));
  }
  return texts;
}

#include "host/kxdb/entities/fitting_rows.h"

#include <algorithm>
#include <utility>

#include "host/kxdb/entities/cell_texts.h"
#include "host/kxgi/entity_boxes.h"

namespace {

// None for a table that stands in no drawing: nobody tells it of changed styles.
unsigned looksAround(const KxDbTable& table) {
  return table.database() ? EntityBoxes::of(*table.database()).looks() : 0;
}

}  // namespace

std::vector<bool> FittingRows::findUnsure(const KxDbTable& table) {
  textsNow_ = fieldTexts(table);
  return unsureRows(table, textsNow_);
}

void FittingRows::keep(const KxDbTable& table) { keep(table, {{}, std::exchange(textsNow_, {})}); }

std::vector<bool> FittingRows::unsureRows(const KxDbTable& table, const FieldTexts& now) const {
  std::vector<bool> unsure(static_cast<std::size_t>(table.numRows()), true);
  const auto& [rows, known, drawing] = last_.rows.isLaidOutLike(table) ? last_ : before_;
  if (drawing == 0 || drawing != looksAround(table)) return unsure;
  const std::vector<int> earlier = rows.find(table);
  for (std::size_t row = 0; row < unsure.size(); ++row)
    unsure[row] = earlier[row] == EarlierRows::kNone ||
                  (!known.unsure.empty() && known.unsure[static_cast<std::size_t>(earlier[row])]);
  for (const auto& [row, texts] : now) {
    const auto number = static_cast<std::size_t>(row);
    if (unsure[number]) continue;
    const auto before = known.fieldTexts.find(earlier[number]);
    unsure[number] = before == known.fieldTexts.end() || before->second != texts;
  }
  return unsure;
}

void FittingRows::keep(const KxDbTable& table, Known known) {
  const unsigned drawing = looksAround(table);
  if (drawing == 0) return;
  if (!last_.rows.isLaidOutLike(table)) before_ = std::move(last_);
  last_.rows.keep(table);
  last_.known = std::move(known);
  last_.drawing = drawing;
}

FittingRows::Known FittingRows::knownAfter(const KxDbTable& table, int column, int count) const {
  const int next = column + std::max(0, -count);
  const FieldTexts now = fieldTexts(table);
  Known known{unsureRows(table, now), {}};
  for (const KxCellRange& block : table.merges())
    if (block.leftColumn < next && block.rightColumn >= column)
      std::fill(known.unsure.begin() + block.topRow, known.unsure.begin() + block.bottomRow + 1, true);
  for (const auto& [row, texts] : now)
    for (const auto& [place, text] : texts)
      if (place < column || place >= next)
        known.fieldTexts[row][place < column ? place : place + count] = text;
  return known;
}

FittingRows::FieldTexts FittingRows::fieldTexts(const KxDbTable& table) {
  FieldTexts texts;
  for (const KxDbTableCell& cell : table.cells())
    for (int i = 0; i < cell.contents.length(); ++i)
      if (!cell.contents[i].field.isNull())
        texts[cell.row][cell.column].push_back(cellContents(table, cell.row, cell.column, i));
  return texts;
}

#include "host/kxdb/entities/fitting_rows.h"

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
  std::vector<bool> unsure(static_cast<std::size_t>(table.numRows()), true);
  textsNow_ = fieldTexts(table);
  if (looks_ == 0 || looks_ != looksAround(table)) return unsure;
  const std::vector<int> earlier = rows_.find(table);
  for (std::size_t row = 0; row < unsure.size(); ++row) unsure[row] = earlier[row] == EarlierRows::kNone;
  for (const auto& [row, texts] : textsNow_) {
    const auto number = static_cast<std::size_t>(row);
    if (!unsure[number]) unsure[number] = fieldTexts_.at(earlier[number]) != texts;
  }
  return unsure;
}

void FittingRows::keep(const KxDbTable& table) {
  looks_ = looksAround(table);
  if (looks_ == 0) return;
  rows_.keep(table);
  fieldTexts_ = std::exchange(textsNow_, {});
}

FittingRows::FieldTexts FittingRows::fieldTexts(const KxDbTable& table) {
  FieldTexts texts;
  for (const KxDbTableCell& cell : table.cells())
    for (int i = 0; i < cell.contents.length(); ++i)
      if (!cell.contents[i].field.isNull())
        texts[cell.row].push_back(cellContents(table, cell.row, cell.column, i));
  return texts;
}

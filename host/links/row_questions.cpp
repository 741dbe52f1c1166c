#include "host/links/row_questions.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/text_field.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "strings/format.h"

RowQuestions::RowQuestions(const KxDbTable& table, const RowsBeside& beside, const ListRows& before,
                           const ListRows& now, const RowMoves& moves, const std::set<int>& changed)
    : table_(table),
      beside_(beside),
      before_(before),
      now_(now),
      moves_(moves),
      changed_(changed),
      top_(beside.cells().topRow) {
  readFormulas();
}

void RowQuestions::readFormulas() {
  const KxCellRange& rows = beside_.cells();
  std::map<KxDbObjectId, std::pair<int, int>> places;
  const KxArray<KxDbTableCell>& cells = table_.cells();
  for (auto cell = cells.from(rows.topRow); cell != cells.end() && cell->row <= rows.bottomRow; ++cell)
    if (isRangeWithin(cellAt(cell->row, cell->column), rows))
      for (const KxDbCellContent& content : cell->contents)
        if (!content.field.isNull()) places[content.field] = {cell->row - top_, cell->column};
  for (const KxDbObjectId& id : table_.database()->state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field) continue;
    std::vector<NamedByFormula> named = cellsNamedBy(*field);
    std::erase_if(named, [&](const NamedByFormula& each) {
      return each.table != table_.objectId() || !doRangesMeet(each.cells, rows);
    });
    if (named.empty()) continue;
    const KxDbField* whole = outermostField(*field);
    const auto place = whole ? places.find(whole->objectId()) : places.end();
    const auto [row, column] = place == places.end() ? std::pair(-1, -1) : place->second;
    formulas_.push_back({row, column, std::move(named)});
  }
}

// Whether a cell has a formula over cells of its own row, and so fits any part that stands there.
bool RowQuestions::isOfRow(int row, int column) const {
  return std::any_of(formulas_.begin(), formulas_.end(), [&](const Formula& formula) {
    return formula.row == row && formula.column == column &&
           std::any_of(formula.named.begin(), formula.named.end(), [&](const NamedByFormula& named) {
             return named.cells.topRow == top_ + row && named.cells.bottomRow == top_ + row;
           });
  });
}

// Something beside the row that wouldn't fit another one as well; a mere text or number, or also a formula.
// Merged ones stay with those of their rows that are found.
bool RowQuestions::hasOwn(int row, bool areFormulasMeant) const {
  const auto isHeld = [&](int first, int last) {
    for (int each = std::max(first - top_, 0); each <= last - top_ && each < count(); ++each)
      if (each != row && wasFilled(each) && moves_.isFound(each)) return true;
    return false;
  };
  for (int column = beside_.cells().leftColumn; column <= beside_.cells().rightColumn; ++column) {
    int first = top_ + row, last = first, firstColumn = column;
    table_.isMergedCell(first, column, &first, &last, &firstColumn, nullptr);
    const bool isMeant =
        areFormulasMeant ? !isOfRow(first - top_, firstColumn) : table_.fieldId(first, firstColumn).isNull();
    if (beside_.isBeside(column) && table_.numContents(first, firstColumn) > 0 && isMeant &&
        !isHeld(first, last))
      return true;
  }
  return false;
}

// Also by a formula among the linked cells themselves, which would go with its row.
bool RowQuestions::isNamedElsewhere(int row) const {
  return std::any_of(formulas_.begin(), formulas_.end(), [&](const Formula& formula) {
    if (formula.row == row) return !beside_.isBeside(formula.column);
    return std::any_of(formula.named.begin(), formula.named.end(), [&](const NamedByFormula& named) {
      return named.cells.topRow == top_ + row && named.cells.bottomRow == top_ + row;
    });
  });
}

bool RowQuestions::isListNeeded() const {
  if (!changed_.empty() || !formulas_.empty()) return true;
  for (int row = 0; row < count(); ++row)
    if (wasFilled(row) && beside_.isAnythingBeside(row)) return true;
  return false;
}

// The first row may say what all others are.
bool RowQuestions::isLost(int row) const {
  return !moves_.isFound(row) && ((row == 0 && isListNeeded()) || changed_.contains(row) ||
                                  hasOwn(row, true) || isNamedElsewhere(row));
}

// Where the row was empty. What stood there may have made room.
bool RowQuestions::comesBesideOthers(int row) const {
  const bool hasRoom = !rowNow(row).isFilled();
  return now_[static_cast<std::size_t>(row)].isFilled() &&
         (hasOwn(row, !hasRoom) || (!hasRoom && changed_.contains(row)));
}

std::vector<std::wstring> RowQuestions::sentences() const {
  std::vector<std::wstring> all;
  for (int row = 0; row < count(); ++row) {
    if (!(wasFilled(row) ? isLost(row) : comesBesideOthers(row))) continue;
    const ListRow &earlier = before_[static_cast<std::size_t>(row)],
                  &present = wasFilled(row) ? rowNow(row) : now_[static_cast<std::size_t>(row)];
    all.push_back(text::format(L"%s: %s in place of %s.", cellName(top_ + row, beside_.firstLinkedColumn()),
                               nameOf(present, earlier), nameOf(earlier, present)));
  }
  const auto add = [&](std::wstring sentence) {
    if (std::find(all.begin(), all.end(), sentence) == all.end()) all.push_back(std::move(sentence));
  };
  for (const Formula& formula : formulas_)
    for (const NamedByFormula& named : formula.named) {
      const KxCellRange& cells = named.cells;
      if (goesOnFromAnother(formula, named))
        add(text::format(L"%s counts %s of another row.", cellName(top_ + formula.row, formula.column),
                         cellName(cells.topRow, cells.leftColumn)));
      else if (!countsAll(formula, cells))
        add(text::format(L"A formula counts %s:%s, and may have to count other rows.",
                         cellName(cells.topRow, cells.leftColumn),
                         cellName(cells.bottomRow, cells.rightColumn)));
    }
  return all;
}

// Such as a running total.
bool RowQuestions::goesOnFromAnother(const Formula& formula, const NamedByFormula& named) const {
  return formula.row >= 0 && (wasFilled(formula.row) || rowNow(formula.row).isFilled()) &&
         named.cells.topRow == named.cells.bottomRow && named.cells.topRow != top_ + formula.row &&
         !named.staysInCopies;
}

// Before the rows have moved, and after it. Ranges over several rows stay where they are.
bool RowQuestions::countsAll(const Formula& formula, const KxCellRange& cells) const {
  if (cells.topRow == cells.bottomRow) {
    const int row = cells.topRow - top_;
    return isRangeWithin(cells, beside_.cells()) || (moves_.isFound(row) && moves_.to(row) == row);
  }
  const auto isInside = [&](int row) { return top_ + row >= cells.topRow && top_ + row <= cells.bottomRow; };
  bool isAnyCounted = false, isAnyLeftOut = false;
  const auto look = [&](bool isCounted) { (isCounted ? isAnyCounted : isAnyLeftOut) = true; };
  for (int row = moves_.to(0) == 0 ? 1 : 0; row < count(); ++row) {
    const int place = moves_.to(row);
    const bool hadNumber = hasNumber(before_[static_cast<std::size_t>(row)], row, formula, cells);
    if (wasFilled(row) || rowNow(row).isFilled()) {
      if (hadNumber) look(isInside(row));
      if (hasNumber(rowNow(row), row, formula, cells)) look(isInside(place));
    } else if (hadNumber && isInside(row) != isInside(place)) {
      return false;
    }
  }
  return !isAnyCounted || !isAnyLeftOut;
}

// In the list's own columns as it says, and beside them what stands there. The formula doesn't count itself.
bool RowQuestions::hasNumber(const ListRow& listed, int row, const Formula& formula,
                             const KxCellRange& cells) const {
  const KxCellRange& all = beside_.cells();
  for (int column = std::max(cells.leftColumn, all.leftColumn);
       column <= std::min(cells.rightColumn, all.rightColumn); ++column) {
    const auto place = static_cast<std::size_t>(column - beside_.firstLinkedColumn());
    const bool isOwn = formula.row == row && formula.column == column;
    if (beside_.isBeside(column)
            ? !isOwn && hasWeight(table_.findCell(top_ + row, column))
            : place < listed.texts.size() && !listed.texts[place].empty() && listed.words[place].empty())
      return true;
  }
  return false;
}

CellPlaces RowQuestions::bareRows() const {
  CellPlaces bare;
  bool isAnythingBeside = false;
  for (int row = 0; row < count(); ++row) {
    if (beside_.isAnythingBeside(row))
      isAnythingBeside = isAnythingBeside || wasFilled(row);
    else if (rowNow(row).isFilled() && !(wasFilled(row) && moves_.isFound(row)))
      bare.emplace(top_ + moves_.to(row), beside_.firstLinkedColumn());
  }
  return isAnythingBeside ? bare : CellPlaces();
}

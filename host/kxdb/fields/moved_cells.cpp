#include "host/kxdb/fields/moved_cells.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/field_code.h"
#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/text_field.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "strings/characters.h"

namespace {

constexpr const wchar_t* kGoneCells = L"#REF!";

// Copies a formula, and gives the cells of one table new names on the way.
class CellRenaming {
 public:
  CellRenaming(std::wstring_view formula, KxDbObjectId ownTable, KxDbObjectId moved, const CellMove& move)
      : rest_(formula), ownTable_(ownTable), moved_(moved), move_(move) {}

  std::wstring run() {
    while (!rest_.empty()) {
      if (rest_.starts_with(L"%<\\"))
        copy(std::min(rest_.find(L">%"), rest_.size() - 2) + 2);
      else if (text::isDigit(rest_[0]) || (rest_[0] == L'.' && rest_.size() > 1 && text::isDigit(rest_[1])))
        copy(lengthOfNumber(rest_));
      else if (lengthOfWord(rest_) > 0)
        word();
      else
        sign();
    }
    return result_;
  }

 private:
  void copy(std::size_t length) {
    result_ += rest_.substr(0, length);
    rest_.remove_prefix(std::min(length, rest_.size()));
  }

  // A table that is named counts for the next cell, or for all within the next parentheses.
  void sign() {
    if (rest_[0] == L'(') ++depth_;
    if (rest_[0] == L')' && --depth_ == depthOfNamed_) named_.reset();
    copy(1);
  }

  void word() {
    const std::size_t length = lengthOfWord(rest_);
    const bool isCall = length < rest_.size() && rest_[length] == L'(';
    if (isCall && text::equalNoCase(rest_.substr(0, length), L"Table")) return table(length + 1);
    KxCellRange cells;
    if (isCall || !parseCell(rest_.substr(0, length), cells.topRow, cells.leftColumn)) return copy(length);
    const std::size_t colon = rest_.find_first_not_of(L' ', length);
    const std::size_t second =
        colon == rest_.npos || rest_[colon] != L':' ? rest_.npos : rest_.find_first_not_of(L' ', colon + 1);
    const std::wstring_view other =
        second == rest_.npos ? std::wstring_view() : rest_.substr(second, lengthOfWord(rest_.substr(second)));
    const bool isRange = parseCell(other, cells.bottomRow, cells.rightColumn);
    if (!isRange) {
      cells.bottomRow = cells.topRow;
      cells.rightColumn = cells.leftColumn;
    }
    rename(cells, isRange, isRange ? second + other.size() : length);
    if (named_ && depth_ == depthOfNamed_) named_.reset();
  }

  void rename(KxCellRange cells, bool isRange, std::size_t length) {
    if (cells.topRow > cells.bottomRow) std::swap(cells.topRow, cells.bottomRow);
    if (cells.leftColumn > cells.rightColumn) std::swap(cells.leftColumn, cells.rightColumn);
    const std::optional<KxCellRange> now = named_.value_or(ownTable_) == moved_ ? move_(cells) : cells;
    if (now == cells) return copy(length);
    rest_.remove_prefix(length);
    if (!now) result_ += kGoneCells;
    if (now) result_ += cellName(now->topRow, now->leftColumn);
    if (now && isRange) result_ += L":" + cellName(now->bottomRow, now->rightColumn);
  }

  // Its number alone, or as field codes write it.
  void table(std::size_t length) {
    copy(length);
    std::uint64_t number = 0;
    length = placeholderLength(rest_, L"_ObjId", number);
    if (length == 0) {
      length = std::min(rest_.find_first_not_of(L"0123456789"), rest_.size());
      number = std::wcstoull(std::wstring(rest_.substr(0, length)).c_str(), nullptr, 10);
    }
    copy(length);
    if (!rest_.starts_with(L").")) return;
    copy(2);
    named_ = KxDbObjectId(number);
    depthOfNamed_ = depth_;
  }

  std::wstring_view rest_;
  std::wstring result_;
  KxDbObjectId ownTable_, moved_;
  const CellMove& move_;
  int depth_ = 0;
  std::optional<KxDbObjectId> named_;
  int depthOfNamed_ = 0;
};

}  // namespace

std::wstring withMovedCells(std::wstring_view formula, KxDbObjectId ownTable, KxDbObjectId moved,
                            const CellMove& move) {
  return CellRenaming(formula, ownTable, moved, move).run();
}

void followMovedCells(const KxDbTable& table, const CellMove& move) {
  if (!table.database()) return;
  for (const auto& [handle, id] : table.database()->state().objects) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field || !(field->evaluatorId() == kFormulaEvaluator)) continue;
    const KxString whole = field->getFieldCode();
    const std::wstring_view request = FieldCode(whole.view()).request;
    const std::wstring now = withMovedCells(request, objectWithField(*field), table.objectId(), move);
    if (now == request) continue;
    std::wstring code(whole.view());
    code.replace(static_cast<std::size_t>(request.data() - whole.view().data()), request.size(), now);
    if (const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite); open) open->rewriteCode(code);
  }
}

void kxdbFollowMovedCells(const KxDbTable& table, const KxCellRange& moved, int rows, int columns) {
  followMovedCells(table, [&](KxCellRange cells) {
    if (isRangeWithin(cells, moved))
      cells = {cells.topRow + rows, cells.leftColumn + columns, cells.bottomRow + rows,
               cells.rightColumn + columns};
    return std::optional(cells);
  });
}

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

struct NamedCells {
  std::optional<KxDbObjectId> table;  // none for the one that the formula stands in
  KxCellRange range;
  FixedParts first, last;
};
using CellRename = std::function<std::optional<KxCellRange>(const NamedCells& cells)>;

// Copies a formula, and gives its cells new names on the way.
class CellRenaming {
 public:
  CellRenaming(std::wstring_view formula, const CellRename& rename) : rest_(formula), rename_(rename) {}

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
    const std::wstring_view one = rest_.substr(0, length);
    KxCellRange cells;
    if (isCall || !parseCell(one, cells.topRow, cells.leftColumn)) return copy(length);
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
    rename({named_, cells, fixedPartsOf(one), fixedPartsOf(isRange ? other : one)}, isRange,
           isRange ? second + other.size() : length);
    if (named_ && depth_ == depthOfNamed_) named_.reset();
  }

  void rename(NamedCells cells, bool isRange, std::size_t length) {
    KxCellRange& range = cells.range;
    if (range.topRow > range.bottomRow) {
      std::swap(range.topRow, range.bottomRow);
      std::swap(cells.first.row, cells.last.row);
    }
    if (range.leftColumn > range.rightColumn) {
      std::swap(range.leftColumn, range.rightColumn);
      std::swap(cells.first.column, cells.last.column);
    }
    const std::optional<KxCellRange> now = rename_(cells);
    if (now == range) return copy(length);
    rest_.remove_prefix(length);
    if (!now) result_ += kGoneCells;
    if (now) result_ += nameOf(now->topRow, now->leftColumn, cells.first);
    if (now && isRange) result_ += L":" + nameOf(now->bottomRow, now->rightColumn, cells.last);
  }

  static std::wstring nameOf(int row, int column, FixedParts fixed) {
    return (fixed.column ? L"$" : L"") + columnLetters(column) + (fixed.row ? L"$" : L"") +
           std::to_wstring(row + 1);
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
  const CellRename& rename_;
  int depth_ = 0;
  std::optional<KxDbObjectId> named_;
  int depthOfNamed_ = 0;
};

}  // namespace

std::wstring withMovedCells(std::wstring_view formula, KxDbObjectId ownTable, KxDbObjectId moved,
                            const CellMove& move) {
  return CellRenaming(formula,
                      [&](const NamedCells& cells) {
                        return cells.table.value_or(ownTable) == moved ? move(cells.range) : cells.range;
                      })
      .run();
}

std::wstring withShiftedCells(std::wstring_view formula, int rows, int columns) {
  return CellRenaming(formula,
                      [&](const NamedCells& cells) {
                        KxCellRange shifted = cells.range;
                        if (!cells.first.row) shifted.topRow += rows;
                        if (!cells.last.row) shifted.bottomRow += rows;
                        if (!cells.first.column) shifted.leftColumn += columns;
                        if (!cells.last.column) shifted.rightColumn += columns;
                        const bool isGone = std::min({shifted.topRow, shifted.bottomRow, shifted.leftColumn,
                                                      shifted.rightColumn}) < 0;
                        return isGone ? std::nullopt : std::optional(shifted);
                      })
      .run();
}

static void rewrite(const KxDbField& field,
                    const std::function<std::wstring(std::wstring_view formula)>& change) {
  const KxString whole = field.getFieldCode();
  const std::wstring_view request = FieldCode(whole.view()).request;
  const std::wstring now = change(request);
  if (now == request) return;
  std::wstring code(whole.view());
  code.replace(static_cast<std::size_t>(request.data() - whole.view().data()), request.size(), now);
  if (const KxDbObjectPointer<KxDbField> open(field.objectId(), KxDb::kForWrite); open)
    open->rewriteCode(code);
}

void kxdbShiftCopiedFormulas(KxDbObjectId id, int rows, int columns) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return;
  if (field->evaluatorId() == kFormulaEvaluator)
    rewrite(*field, [&](std::wstring_view formula) { return withShiftedCells(formula, rows, columns); });
  for (const KxDbObjectId& child : field->childIds()) kxdbShiftCopiedFormulas(child, rows, columns);
}

void followMovedCells(const KxDbTable& table, const CellMove& move) {
  if (!table.database()) return;
  for (const auto& [handle, id] : table.database()->state().objects) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field || !(field->evaluatorId() == kFormulaEvaluator)) continue;
    rewrite(*field, [&](std::wstring_view formula) {
      return withMovedCells(formula, objectWithField(*field), table.objectId(), move);
    });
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

#include "host/kxdb/fields/left_out_cells.h"

#include <algorithm>
#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/cells_between_sums.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/typed_numbers.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "strings/width.h"

namespace {

// As an amount does, whatever stands behind its first digits.
bool beginsLikeNumber(const KxString& text) {
  const std::wstring wide = text::inPlainWidth(text.view());
  const std::wstring_view typed = text::trim(wide);
  const std::size_t digit = typed.find_first_of(L"0123456789");
  return digit != typed.npos &&
         std::none_of(typed.begin(), typed.begin() + static_cast<std::ptrdiff_t>(digit),
                      [](wchar_t c) { return text::isLetterOrDigit(c); });
}

bool isLeftOut(const KxDbTable& table, const KxDbTableCell& cell) {
  if (cell.contents.isEmpty() || !cell.contents[0].field.isNull() || !cell.contents[0].value.get<KxString>())
    return false;
  const KxString text = table.textString(cell.row, cell.column);
  return beginsLikeNumber(text) && !lengthInFeet(text);
}

class LeftOutCells {
 public:
  LeftOutCells(const KxDbTable& table, const CellPlaces& entered) : table_(table), entered_(entered) {}

  CellPlaces run() {
    std::set<KxDbObjectId> formulas;
    bool isTextEntered = false;
    for (const auto& [row, column] : entered_) {
      if (const KxDbField* formula = soleFieldOf(table_, row, column)) formulas.insert(formula->objectId());
      const KxDbTableCell* cell = table_.findCell(row, column);
      isTextEntered = isTextEntered || (cell && isLeftOut(table_, *cell));
    }
    for (const KxDbObjectId id : formulas) lookAt(id, true);
    if (isTextEntered)
      for (const KxDbObjectId id : table_.database()->state().fields) lookAt(id, false);
    return std::move(found_);
  }

 private:
  void lookAt(KxDbObjectId formula, bool isEntered) {
    const auto* field = liveObject<KxDbField>(formula);
    if (!field) return;
    for (const auto& [counted, cells] : countedBy(*field)) {
      if (counted != table_.objectId()) continue;
      const KxArray<KxDbTableCell>& held = table_.cells();
      for (auto cell = held.from(cells.topRow); cell != held.end() && cell->row <= cells.bottomRow; ++cell) {
        const std::pair place(cell->row, cell->column);
        if (cell->column >= cells.leftColumn && cell->column <= cells.rightColumn &&
            (isEntered || entered_.contains(place)) && isLeftOut(table_, *cell))
          found_.insert(place);
      }
    }
  }

  const KxDbTable& table_;
  const CellPlaces& entered_;
  CellPlaces found_;
};

}  // namespace

std::wstring tellLeftOut(const KxDbTable& table, const CellPlaces& entered) {
  if (!table.database()) return {};
  std::wstring told;
  if (const CellPlaces cells = LeftOutCells(table, entered).run(); !cells.empty())
    told = text::format(L"Sums leave out %s: no number can be read there.", fewNames(cells));
  if (const CellPlaces cells = cellsBetweenSums(table, entered); !cells.empty())
    told += text::format(L"%sSums leave out %s, between two of them.", told.empty() ? L"" : L" ",
                         fewNames(cells));
  return told;
}
